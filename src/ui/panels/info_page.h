#pragma once

#include <QPoint>
#include <array>
#include <optional>

#include "ui/panels/document_page.h"
#include "ui/panels/info_options.h"

class QLabel;

// The pixel under the mouse in two colour models, its place, and some lines about the layer and the tool.
class CPropertyInfoPicInfoDlg : public DocumentPage {
  public:
    explicit CPropertyInfoPicInfoDlg(CMainFrame& frame);

  protected:
    void ShowDocument(CVEMODoc* document) override;

  private:
    void FollowPointer();
    void Point(std::optional<QPoint> canvas);
    void ShowPixel();
    void ShowInfoStatus(const CVEMODoc* document);
    void OnPanelOptions();

    CMainFrame& m_frame;
    CPropertyInfoPicInfo_SetDlg m_options;
    std::optional<QPoint> m_pointer;  // on the canvas
    std::array<QMetaObject::Connection, 2> m_following;
    std::array<QLabel*, 2> m_colors;
    std::array<QLabel*, 2> m_place;
    QLabel* m_status;
};

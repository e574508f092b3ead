#pragma once

#include <optional>
#include <vector>

#include "core/adjust/level_counts.h"
#include "ui/panels/document_page.h"

class QComboBox;
class QLabel;

// The levels of the current layer as bars, some figures of its brightness, and the level under the mouse.
class CPropertyInfoHistoramDlg : public DocumentPage {
  public:
    explicit CPropertyInfoHistoramDlg(CMainFrame& frame);

  protected:
    void ShowDocument(CVEMODoc* document) override;
    // The diagram is a plain widget that the page paints and listens to.
    bool eventFilter(QObject* watched, QEvent* event) override;

  private:
    struct Bars {
        const LevelCounts* levels;
        QColor color;
    };
    std::vector<Bars> ChosenBars() const;
    void DrawHistogram();
    void ShowFigures();

    std::optional<PictureLevels> m_levels;
    std::optional<int> m_pointed;  // the level under the mouse
    QComboBox* m_channel;
    QWidget* m_diagram;
    std::vector<QLabel*> m_figures;
};

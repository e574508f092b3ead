#pragma once

#include <vector>

#include "core/select/by_color.h"
#include "ui/select/selection_dialog.h"

class PictureView;
class QButtonGroup;
class ValueRow;

// Selects by colours that the user clicks in a small picture of the layer.
class CSelectColorRangeDlg : public SelectionDialog {
    Q_OBJECT

  public:
    explicit CSelectColorRangeDlg(CVEMOView& view);

  protected:
    void Preview() override;

  private:
    struct Pick {
        QRgb color;
        Sample how;
    };
    void PickAt(QPoint pixel);

    const QImage m_layer;
    PictureView* m_picture;
    PictureView* m_selected;
    ValueRow* m_tolerance;
    QButtonGroup* m_how;
    std::vector<Pick> m_picks;
};

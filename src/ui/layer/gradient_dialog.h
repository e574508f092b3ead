#pragma once

#include <QRect>
#include <QString>

#include "core/effect/gradient_fill.h"

class BoundForm;
class QWidget;

// The dialog "渐变填充": all that is asked about the gradient of an outlined region.
struct GradientDialog {
    QRect region;  // on the canvas
    GradientFill fill;
    QString name;
    int mode = 0;  // row of the mode list with 溶解
    int opacity = 50;

    bool hasName = true;
    bool hasStyles = true;
    bool turns = true;
    bool baseColorSet = true;  // until then no colour is mixed in

    // True when the user agreed.
    bool Ask(QWidget* parent);
    // The fill as it is to be drawn.
    GradientFill Fill() const;
    // What a new layer gets of such a region. The mode lays the gradient on itself.
    QImage LayerPicture(const QSize& size, const GradientFill& drawn) const;

  private:
    void AddColorRows(BoundForm& form);
    void AddShapeRows(BoundForm& form);
    QImage Preview() const;

    bool m_aligned = true;
};

// For a new layer, and for the gradient tool.
struct CLayerNewGradientDlg : GradientDialog {
    CLayerNewGradientDlg() { fill.colorMix = 50; }
};

// For a gradient over the whole of the current layer.
struct CLayerChangeGradientDlg : GradientDialog {
    CLayerChangeGradientDlg() {
        fill.family = GradientFill::Change;
        fill.baseColor = qRgb(0, 0, 0);
        fill.colorMix = 50;
        turns = baseColorSet = false;
    }
};

#pragma once

#include <QDialog>
#include <functional>

#include "core/base/gradient.h"
#include "core/vector/shape_look.h"

// Sets the gradient of a shape's outline, or that of its filling with the direction of the linear kind. Every
// change is made to the look at once, and `changed` is called; 取消 takes them back.
class CShapeGradientSetDlg : public QDialog {
  public:
    enum Target { Outline, Fill };

    // The look has the gradient already.
    CShapeGradientSetDlg(ShapeLook& look, Target target, std::function<void()> changed, QWidget* parent);

    void reject() override;

  private:
    void ApplyToShape();

    ShapeLook& m_look;
    const ShapeLook m_before;
    Target m_target;
    std::function<void()> m_changed;
    CGradient m_gradient;
    int m_bearing;  // where the colours run to: 0 up, 90 to the right
};

#pragma once

#include <QDialog>
#include <functional>

#include "core/base/gradient.h"
#include "ui/widgets/gradient_rows.h"

// What the editor begins with: red, green at `middle` and blue, each less opaque than the one before.
CGradient GradientTemplate(float middle = 0.5f);

// The dialog "渐变模板", in which gradients are edited. It works on the owner's gradient itself: every edit
// counts at once, and 取消 takes none back.
class CGradTemplateDlg : public QDialog {
  public:
    // A gradient that is still as CGradient makes it becomes GradientTemplate(middle) first. `changed` is
    // called after that and after every edit.
    static void Edit(QWidget* parent, CGradient& gradient, const std::function<void()>& changed = {},
                     StopOpacity opacity = StopOpacity::Read, float middle = 0.5f);

  private:
    CGradTemplateDlg(QWidget* parent, CGradient& gradient, const std::function<void()>& changed,
                     StopOpacity opacity);
};

#pragma once

#include <QDialog>
#include <functional>

#include "core/base/gradient.h"

class BoundForm;
class CGradientCtrl;

// What the editor begins with: red, green at `middle` and blue, each less opaque than the one before.
CGradient GradientTemplate(float middle = 0.5f);

// The dialog "渐变模板", in which gradients are edited. It works on the owner's gradient itself: every edit
// counts at once, and 取消 takes none back.
class CGradTemplateDlg : public QDialog {
  public:
    // A gradient that is still as CGradient makes it becomes GradientTemplate(middle) first. `changed` is
    // called after that and after every edit.
    static void Edit(QWidget* parent, CGradient& gradient, const std::function<void()>& changed = {},
                     float middle = 0.5f);

  private:
    CGradTemplateDlg(QWidget* parent, CGradient& gradient, const std::function<void()>& changed);

    void AddBandRows();
    void AddPegRows();
    void AddNewPegRows();

    void OnPegSelChanged();
    void OnPegCreate(float position);
    void OnPegEditColour();
    void OnAddPeg();
    void TakeRows();
    void Publish();

    CGradient& m_owners;
    const std::function<void()> m_changed;
    CGradientCtrl* m_control;
    BoundForm* m_form;

    // Of the selected stop.
    QRgb m_color = qRgb(0, 0, 0);
    int m_opacity = 100;
    int m_method = 0;
    double m_position = 0;

    double m_newPosition = 0.5;
    bool m_quantize = false;
    int m_steps = 12;
    bool m_waves = false;
    int m_waveCount = 6;
};

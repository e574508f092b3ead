/*
 * Opens a modal editor on the caller's gradient and first fills an untouched one with a template
 * of three stops. Edit does that before it builds the dialog, because GradientRows copies the
 * gradient when it is made and would otherwise show the old one.
 */
#include "ui/widgets/gradient_template_dialog.h"

#include <QVBoxLayout>

#include "ui/widgets/bound_form.h"
#include "ui/widgets/ok_cancel.h"
#include "ui/widgets/window_place.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kLinear = 0;
constexpr int kWidth = 420;

// The editor keeps the method of a gradient without stops equal to its start's, so it never leaves one so.
bool IsUntouched(const CGradient& gradient) {
    return gradient.GetPegCount() == 0 && gradient.GetMethod() == kCosineMethod &&
           gradient.GetPeg(CGradient::kStartPeg).method == kLinear &&
           gradient.GetStartPegColour() == qRgb(0, 0, 0) && gradient.GetEndPegColour() == qRgb(255, 255, 255);
}

}  // namespace

CGradient GradientTemplate(float middle) {
    const QRgb red = qRgba(255, 0, 0, 255), green = qRgba(0, 255, 0, 180), blue = qRgba(0, 0, 255, 120);
    CGradient gradient;
    gradient.SetMethod(kLinear);
    gradient.AddPeg(red, 0, kLinear);
    gradient.AddPeg(green, middle, kLinear);
    gradient.AddPeg(blue, 1, kLinear);
    // Start and end repeat the outermost stops, so the colours at 0 and 1 agree with them.
    gradient.SetStartPeg(red, kLinear);
    gradient.SetEndPeg(blue, kLinear);
    return gradient;
}

void CGradTemplateDlg::Edit(QWidget* parent, CGradient& gradient, const std::function<void()>& changed,
                            StopOpacity opacity, float middle) {
    if (IsUntouched(gradient)) {
        gradient = GradientTemplate(middle);
        // Calling an empty std::function throws, hence the test here and before the connect.
        if (changed) changed();
    }
    CGradTemplateDlg editor(parent, gradient, changed, opacity);
    MoveBesidePreview(editor);
    editor.exec();
}

CGradTemplateDlg::CGradTemplateDlg(QWidget* parent, CGradient& gradient, const std::function<void()>& changed,
                                   StopOpacity opacity)
    : QDialog(parent, Qt::Tool) {
    setWindowTitle(u"渐变模板"_s);
    auto* form = new BoundForm;
    // The form is its QObject parent and deletes it, so the pointer is not kept.
    new GradientRows(*form, gradient, u"色标点"_s, opacity);
    auto* all = new QVBoxLayout(this);
    all->addWidget(form);
    // The fixed size follows the layout's size hint, so the strut is what keeps the dialog at
    // least this wide.
    all->addStrut(kWidth);
    all->addWidget(OkCancel(this));
    all->setSizeConstraint(QLayout::SetFixedSize);
    if (changed) connect(form, &BoundForm::Changed, this, changed);
}

#pragma once

#include "core/base/gradient.h"
#include "core/style/contour.h"
#include "ui/widgets/bound_form.h"

class QPushButton;

// A page of the style dialog: a form with the rows that several effects have. What it is bound to belongs to
// the dialog.
class StylePage : public BoundForm {
  protected:
    void ModeAndColor(const QString& label, int& mode, QRgb& color);
    // Opens the contour editor, whose title names the effect.
    FieldRow* ContourButton(const QString& text, const QString& effect, Contour& contour);
    // The rows under 品质 that shadows and glows begin with.
    void Quality(const QString& effect, Contour& contour);
    // Shows a gradient, and opens its editor. To be put into a row.
    QPushButton* NewGradientButton(CGradient& gradient);

    static QPushButton* NewButton(const QString& text);
};

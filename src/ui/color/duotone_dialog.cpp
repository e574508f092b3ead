/*
 * Builds the rows for the inks and a swatch that follows their mix. The type chosen in the list is
 * the index of the last ink in use, which decides the rows that are enabled and the inks that are
 * mixed.
 */
#include "ui/color/duotone_dialog.h"

#include "core/color/duotone.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/color_swatch.h"
#include "ui/widgets/enable_if_read.h"

using namespace Qt::Literals::StringLiterals;

void CImageModeTwoToneDlg::Rows(BoundForm& form) {
    form.List(u"类型"_s, lastInk, {u"单色调"_s, u"双色调"_s, u"三色调"_s, u"四色调"_s});
    for (int i = 0; i < std::ssize(inks); ++i) {
        FieldRow* row = form.Color(u"油墨 %1"_s.arg(i + 1), inks[i]);
        form.Follow([=, this] {
            EnableIfRead(row, i <= lastInk, u"所选的类型不用这种油墨"_s);
            row->Field()->setToolTip(i <= lastInk ? u"选色..."_s : QString());
        });
    }
    form.Gap();
    auto* result = new ColorSwatch;
    result->setAttribute(Qt::WA_TransparentForMouseEvents);
    result->setFocusPolicy(Qt::NoFocus);
    form.Add(u"混合结果"_s, result);
    form.Follow([=, this] { result->SetColor(Mix()); });
}

// With lastInk at 1 the first two inks are mixed. Colours given to the third and fourth stay in
// the array for a later change of type.
QRgb CImageModeTwoToneDlg::Mix() const {
    return MixInks(std::span(inks).first(lastInk + 1));
}

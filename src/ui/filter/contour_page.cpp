/*
 * Builds the contour page around an object that is at once the filter's values and the target of
 * the bound rows. The lists choose a line, an enhancement, a combination and a distortion. Some
 * rows are greyed by asking the filter whether the present choice reads them, others by a plain
 * test on a list's row.
 */
#include "core/filter/contour/contour_filter.h"
#include "ui/filter/filter_pages.h"
#include "ui/filter/filter_rows.h"
#include "ui/preview/adjust_page.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct CRProperty_Filter_Edge : ContourFilter {
    CRProperty_Filter_Edge() { random = NewChance(); }

    void Rows(BoundForm& form) {
        using enum ContourEffect::Reads;
        // Asks IsRead again whenever the form follows a change, so the answer fits the whole
        // present choice. `what` is copied because the rule outlives this call.
        const auto greyUnless = [&](ContourEffect::Reads what, QWidget* row) {
            GreyUnless(form, row, [this, what] { return IsRead(*this, what); });
        };
        form.Heading(u"轮廓线"_s);
        greyUnless(kChannel, GroupedList(form, u"通道"_s, channel, LabelsOf(ContourChannels())));
        // Row 0 of the lines leaves the mode without use, so it greys until another line is
        // chosen.
        GreyUnless(form, form.Modes(u"模式"_s, mode), [this] { return line > 0; });
        GroupedList(form, u"描线"_s, line, LabelsOf(ContourLines()));
        GroupedList(form, u"特效强化"_s, enhance, LabelsOf(ContourEnhancements()));
        greyUnless(kAmplitude, form.Number(u"幅度"_s, Amplitude, 1, kMostAmplitude));
        GroupedList(form, u"组合变形"_s, combine, LabelsOf(ContourCombinations()));
        form.Heading(u"轮廓扭曲"_s);
        GroupedList(form, u"扭曲方式"_s, distort, LabelsOf(ContourDistortions()));
        GreyUnless(form, form.Number(u"扭曲力度:"_s, DistortStrength, 0, 200, u"%"_s),
                   [this] { return distort > 0; });
        form.Gap();
        greyUnless(kHigh, form.Number(u"高阶范围"_s, HighRange, 0, 100, u"%"_s));
        greyUnless(kLow, form.Number(u"低阶范围"_s, LowRange, 0, 100, u"%"_s));
    }

    void Apply(QImage& picture) const { RenderContourEffects(picture, *this); }

    // Begins from a new object, which also draws a new random, and carries over HighRange and
    // Amplitude. LowRange and the chosen effects go back to their defaults.
    void Reset() {
        CRProperty_Filter_Edge fresh;
        fresh.HighRange = HighRange;
        fresh.Amplitude = Amplitude;
        *this = fresh;
    }
};

}  // namespace

QWidget* NewContourPage(CMainFrame& frame) {
    return NewAdjustPage<CRProperty_Filter_Edge>(frame, u"轮廓特效"_s, Scope::SelectionBox);
}

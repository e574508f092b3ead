/*
 * Applies the colour page in a fixed order: the three HSV curves, contrast, the main effect, then
 * the stages as listed, each on the result of the one before. The curves become lookup tables
 * first, so a pixel costs three lookups however long the curves are.
 */
#include "core/filter/colour/colour_filter.h"

#include "core/adjust/tone.h"
#include "core/filter/hidden_colors.h"
#include "core/filter/hsv_pass.h"

namespace {

// What each of the levels 0 … `top` becomes.
std::vector<int> CurveTable(const FilterCurve& curve, int fullness, int top) {
    std::vector<int> table(top + 1);
    for (int level = 0; level <= top; ++level) {
        // Level 200 of 255 at fullness 50 is scaled to 100; in a curve of 101 points that reads
        // point 39, where an x of 150 gives 127. A fullness of at most 100 keeps the index inside
        // the curve.
        const int scaled = level * fullness / 100;
        table[level] =
            curve.empty()
                ? scaled
                : std::clamp(curve[scaled * (curve.size() - 1) / top].x() * top / kCurveEnd, 0, top);
    }
    return table;
}

// The way to HSV and back costs a level, so it is not gone for nothing.
bool CurvesAreAtRest(const ColourFilter& f) {
    return f.HueCurve.empty() && f.SaturationCurve.empty() && f.ValueCurve.empty() && f.HueFullness == 100 &&
           f.SaturationFullness == 100 && f.ValueFullness == 100;
}

void ApplyHsvCurves(QImage& picture, const ColourFilter& filter) {
    if (!CurvesAreAtRest(filter)) {
        const std::vector<int> hue = CurveTable(filter.HueCurve, filter.HueFullness, 360),
                               saturation =
                                   CurveTable(filter.SaturationCurve, filter.SaturationFullness, 255),
                               value = CurveTable(filter.ValueCurve, filter.ValueFullness, 255);
        ChangeHsv(picture, [&](HsvInLine hsv, int, int) {
            hsv.hue = hue[hsv.hue];
            hsv.saturation = saturation[hsv.saturation];
            hsv.value = value[hsv.value];
        });
    }
    // Stands outside the test above, so that contrast alone doesn't cost the way to HSV.
    if (filter.ContrastDifference != 100)
        ApplyTables(picture, ChannelTables(ContrastTable(filter.ContrastDifference)));
}

}  // namespace

void ApplyColourEffect(QImage& picture, const ColourFilter& filter) {
    WithoutHiddenColors(picture, [&] {
        ApplyHsvCurves(picture, filter);
        if (const auto effect = ColourEffects().at(filter.effect).run) effect(picture, filter);
        // A stage listed twice runs twice.
        for (const int row : filter.StageList)
            if (const auto stage = ColourStages().at(row).run) stage(picture, filter.StageAmount);
    });
}

/*
 * Builds a flat list of ready-to-run image effects, so that a caller can loop over them without
 * knowing the filter types behind them. `AllEffects` turns one slider position into numbers
 * through `at`, fills the filters of five pages with them, and stores a callable per effect next
 * to its page and name. Rows of the effect lists go through `addRows`; single sliders, such as
 * those for light, are pushed straight into the result.
 */
#pragma once

#include <functional>

#include "core/filter/clarity/clarity_filter.h"
#include "core/filter/colour/colour_filter.h"
#include "core/filter/contour/contour_filter.h"
#include "core/filter/displace/displace_filter.h"
#include "core/filter/light/light_filter.h"

// Every effect of every page, for whoever wants to run them all.

// Where the sliders stand. Those that do nothing at their start stand half-way to their end.
enum class Sliders { Least, Start, Most };

struct ListedEffect {
    QString page;
    QString name;
    // Holds its own copy of the filter, so it can outlive `AllEffects` and run many times without
    // one run changing the settings of the next.
    std::function<void(QImage&)> apply;
};

inline std::vector<ListedEffect> AllEffects(Sliders sliders) {
    using namespace Qt::Literals::StringLiterals;
    // `Least` is an end of the slider, not the smaller number: `at(100, 0, 0)` gives 100 there and
    // 0 at the other two.
    const auto at = [sliders](int least, int start, int most) {
        return sliders == Sliders::Least ? least : sliders == Sliders::Start ? start : most;
    };
    std::vector<ListedEffect> all;
    // Each row of a list but the first and the lines; `choose(filter, row)`.
    const auto addRows = [&](const QString& page, auto filter, auto apply, const auto& list, auto choose) {
        for (int row = 1; row < std::ssize(list); ++row) {
            // A fresh copy for every row keeps the choice made for one row from staying set in the
            // next.
            auto chosen = filter;
            choose(chosen, row);
            if (!list[row].label.isEmpty())
                all.push_back({page, list[row].label, [=](QImage& picture) { apply(picture, chosen); }});
        }
    };

    const ContourFilter contour{.HighRange = at(0, 100, 100),
                                .LowRange = at(100, 0, 0),
                                .Amplitude = at(1, 10, 20),
                                .DistortStrength = at(0, 150, 199)};
    const auto addContour = [&](const auto& list, int ContourFilter::*member) {
        addRows(u"轮廓"_s, contour, RenderContourEffects, list, [=](auto& f, int row) { f.*member = row; });
    };
    addContour(ContourLines(), &ContourFilter::line);
    addContour(ContourEnhancements(), &ContourFilter::enhance);
    addContour(ContourCombinations(), &ContourFilter::combine);
    addContour(ContourDistortions(), &ContourFilter::distort);

    for (const auto& [name, member] : {std::pair{u"灰度系数"_s, &LightFilter::GammaValue},
                                       {u"高亮区"_s, &LightFilter::HighlightValue},
                                       {u"阴影区"_s, &LightFilter::ShadowValue},
                                       {u"饱和度"_s, &LightFilter::SaturationValue},
                                       {u"对比度"_s, &LightFilter::ContrastValue}}) {
        LightFilter light;
        // The comparison serves as a number: the least value is 1 for gamma and 0 for the other
        // four.
        light.*member = at(member == &LightFilter::GammaValue, 150, 200);
        all.push_back({u"亮源"_s, name, [=](QImage& picture) { ApplyLightEffect(picture, light); }});
    }
    addRows(u"亮源"_s, LightFilter(), ApplyLightEffect, LightRanges(),
            [](auto& f, int row) { f.range = row; });

    const ColourFilter colour{
        .EffectStrength = at(0, 50, 100), .mono = sliders == Sliders::Most, .StageAmount = at(0, 50, 100)};
    all.push_back({u"色彩"_s, u"完满度"_s, [fullness = at(0, 50, 99)](QImage& picture) {
                       ApplyColourEffect(picture, {fullness, fullness, fullness});
                   }});
    addRows(u"色彩"_s, colour, ApplyColourEffect, ColourEffects(), [](auto& f, int row) { f.effect = row; });
    addRows(u"色彩"_s, colour, ApplyColourEffect, ColourStages(),
            [](auto& f, int row) { f.StageList = {row}; });

    const ClarityGroup group{0, at(10, 150, 200), at(10, 100, 200), at(10, 100, 200)};
    const ClarityTone tone{0, at(0, 50, 100)};
    const ClarityFilter clarity{group, group, tone, tone};
    addRows(u"清晰度"_s, clarity, ApplyClarity, ClarityModes(),
            [](auto& f, int row) { f.horizontal.mode = f.vertical.mode = row; });
    addRows(u"清晰度"_s, clarity, ApplyClarity, ToneOperations(),
            [](auto& f, int row) { f.contour.operation = f.surface.operation = row; });

    // `choose` runs inside `addRows` and is not stored, so it may capture `at` by reference.
    addRows(u"置换"_s, DisplaceFilter(), ApplyDisplaceEffects, DisplaceEffects(), [&](auto& f, int row) {
        f.EffectList = {row};
        f.mode = at(0, 0, 15);
        // Just the parameters this row lists are moved; at `Start` each is given back the value it
        // already has from `DisplaceFilter()`.
        for (const auto& parameter : DisplaceEffects()[row].parameters)
            f.*parameter.value = at(parameter.least, f.*parameter.value, 100);
    });
    return all;
}

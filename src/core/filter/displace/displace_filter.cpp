/*
 * Holds the table of effects with their parameters, and runs the listed ones on a picture. The
 * flame shuts out all others; otherwise the pixel pass comes first, then warp, sketch, starry sky,
 * blue sky and smoothing, each working on what the one before has left. All of it happens inside
 * WithoutHiddenColors, so the blurs don't draw in the colours of faint pixels.
 */
#include "core/filter/displace/displace_filter.h"

#include "core/filter/displace/displace_effects.h"
#include "core/filter/hidden_colors.h"

using namespace Qt::Literals::StringLiterals;

const std::vector<DisplaceEffect>& DisplaceEffects() {
    using F = DisplaceFilter;
    // A row's index is its DisplaceFilter::Effect value: the empty rows at 5 and 9 keep the flame
    // at 6 and the colour blocks at 10.
    static const std::vector<DisplaceEffect> rows = {
        {u"正常"_s},
        {u"速写"_s, {{u"换一个:"_s, &F::SketchGain}}},
        {u"星空"_s, {{u"透明度:"_s, &F::StarOpacity}}},
        {u"蓝天白云"_s, {{u"透明度:"_s, &F::SkyOpacity}}},
        {u"立体化"_s, {{u"强度:"_s, &F::ReliefStrength}}},
        {},
        {u"火焰构型"_s, {{u"透明度:"_s, &F::FlameOpacity}}},
        {u"圆形变形"_s,
         {{u"始角度:"_s, &F::WarpStartAngle, 0},
          {u"终角度:"_s, &F::WarpEndAngle, 0},
          {u"偏移量:"_s, &F::WarpOffset, 0}}},
        {u"轮廓合并"_s, {{u"强度:"_s, &F::MergeStrength}}},
        {},
        {u"轮廓色块化"_s, {{u"强度:"_s, &F::BlockSize}}},
        {u"柔滑"_s, {{u"强度:"_s, &F::SmoothStrength}}},
    };
    return rows;
}

void ApplyDisplaceEffects(QImage& picture, const DisplaceFilter& filter) {
    WithoutHiddenColors(picture, [&] {
        using enum DisplaceFilter::Effect;
        if (filter.Lists(kFlame)) return ApplyFlame(picture, filter);
        // Taken before the pass, so the merge reads slopes that the pass hasn't changed.
        QImage mask = filter.MaskImage.isNull() ? picture : filter.MaskImage;
        ApplyDisplacePass(picture, mask, filter);
        if (filter.Lists(kWarp)) {
            // Unless a mask or a mode is chosen, what the pass drew is bent too.
            if (filter.MaskImage.isNull() && filter.mode == 0) mask = picture;
            ApplyCircularWarp(picture, mask, filter);
        }
        if (filter.Lists(kSketch)) ApplySketch(picture, filter);
        if (filter.Lists(kStarrySky)) ApplyStarrySky(picture, filter);
        if (filter.Lists(kBlueSky)) ApplyBlueSky(picture, filter);
        if (filter.Lists(kSmooth)) ApplySmooth(picture, filter);
    });
}

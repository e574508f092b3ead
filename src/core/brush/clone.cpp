#include "core/brush/clone.h"

#include "core/blend/modes.h"
#include "core/color/color_triple.h"
#include "core/picture/paint.h"

namespace {

QRgb LayCopy(QRgb under, QRgb source, int weight, int mode) {
    if (qAlpha(under) != 0) source = BlendPixel(mode, under, source, 128);
    return LayPaint(under, source, weight * qAlpha(source) / 255);
}

QRgb LikeTip(QRgb source, QRgb tip) {
    constexpr int kStep = 10;
    const CColorTriple goal = CColorTriple::Of(tip).RgbToHsv();
    CColorTriple hsv = CColorTriple::Of(source).RgbToHsv();
    hsv.g = goal.g;
    hsv.b += goal.b > hsv.b ? kStep : goal.b < hsv.b ? -kStep : 0;
    return hsv.HsvToRgb().ToRgb(qAlpha(source));
}

}  // namespace

QRect RenderCloneStamp(const StrokeTarget& target, const Stencil& stencil, QPoint center, QPoint toSource,
                       int opacity, int mode) {
    const int weight = std::max(1, opacity * 255 / 100 / 4);
    return WalkDab(target, stencil, center, [&](const DabPlace& place) {
        const auto source = VisiblePixel(target.before, place.at + toSource);
        return source ? LayCopy(place.pixel, *source, weight, mode) : place.pixel;
    });
}

QRect RenderHealingBrush(const StrokeTarget& target, const Stencil& stencil, QPoint center, QPoint toSource,
                         bool likeTip, int mode) {
    return WalkDab(target, stencil, center, [&](const DabPlace& place) {
        auto source = VisiblePixel(target.before, place.at + toSource);
        if (!source) return place.pixel;
        if (likeTip) source = LikeTip(*source, PixelOf(stencil.Tip(), place.inTip));
        return LayCopy(place.pixel, *source, mode == 0 ? stencil.Fade(255, place.distance) : 255, mode);
    });
}

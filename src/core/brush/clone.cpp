#include "core/brush/clone.h"

#include "core/brush/in_mode.h"
#include "core/color/color_triple.h"
#include "core/picture/paint.h"

namespace {

QRgb LayCopy(const StrokeTarget& target, const DabPlace& place, QRgb source, int weight, int mode) {
    return LayPaint(place.pixel, InMode(mode, source, PixelOf(target.before, place.at)),
                    weight * qAlpha(source) / 255);
}

// What a weak dab rounds away would stay for good, however often it is rubbed: each channel, the alpha too,
// comes at least one level nearer.
QRgb LayOpaqueCopy(QRgb under, QRgb copy, int weight) {
    const QRgb laid =
        qAlpha(under) == 255 ? MixColorsRounded(under, copy, weight) : LayPaint(under, copy, weight);
    const auto nearer = [](int from, int now, int to) {
        return now != from ? now : from + (to > from) - (to < from);
    };
    return qRgba(
        nearer(qRed(under), qRed(laid), qRed(copy)), nearer(qGreen(under), qGreen(laid), qGreen(copy)),
        nearer(qBlue(under), qBlue(laid), qBlue(copy)), nearer(qAlpha(under), qAlpha(laid), qAlpha(copy)));
}

QRgb LikeTip(QRgb source, QRgb tip) {
    constexpr int kStep = 10, kMostGain = 3;
    const CColorTriple goal = CColorTriple::Of(tip).RgbToHsv();
    CColorTriple hsv = CColorTriple::Of(source).RgbToHsv();
    hsv.g = std::min(goal.g, kMostGain * hsv.g);  // a grey has no hue that could be made stronger
    hsv.b += goal.b > hsv.b ? kStep : goal.b < hsv.b ? -kStep : 0;
    return hsv.HsvToRgb().ToRgb(qAlpha(source));
}

}  // namespace

QRect RenderCloneStamp(const StrokeTarget& target, const Stencil& stencil, QPoint center, QPoint toSource,
                       int opacity, int mode) {
    const int weight = std::max(1, PercentToByte(opacity) / 4);
    return WalkDab(target, stencil, center, [&](const DabPlace& place) {
        const auto source = VisiblePixel(target.before, place.at + toSource);
        if (!source) return place.pixel;
        // A faint shadow that is copied so would become a grey area.
        if (qAlpha(*source) < 255) return LayCopy(target, place, *source, weight, mode);
        return LayOpaqueCopy(place.pixel, InMode(mode, *source, PixelOf(target.before, place.at)), weight);
    });
}

QRect RenderHealingBrush(const StrokeTarget& target, const Stencil& stencil, QPoint center, QPoint toSource,
                         bool likeTip, int mode) {
    return WalkDab(target, stencil, center, [&](const DabPlace& place) {
        auto source = VisiblePixel(target.before, place.at + toSource);
        if (!source) return place.pixel;
        if (likeTip) source = LikeTip(*source, PixelOf(stencil.Tip(), place.inTip));
        return LayCopy(target, place, *source, mode == 0 ? stencil.Fade(255, place.distance) : 255, mode);
    });
}

#include "core/brush/eraser.h"

#include "core/color/color_match.h"
#include "core/picture/paint.h"

QRect RenderEraser(const StrokeTarget& target, const Stencil& stencil, QPoint center, int opacity,
                   std::optional<QRgb> color) {
    return WalkDab(target, stencil, center, [&](const DabPlace& place) {
        const int weight = stencil.Fade(opacity, place.distance);
        if (color) return LayPaint(place.pixel, *color, weight);
        return WithAlphaOf(place.pixel, qRgba(0, 0, 0, qAlpha(place.pixel) * (255 - weight) / 255));
    });
}

QRect RenderBackgroundEraser(const StrokeTarget& target, const Stencil& stencil, QPoint center, QRgb sample,
                             int tolerance, EraserLimit limit) {
    if (limit == EraserLimit::LikeCenter) sample = NearestPixel(target.before, center);
    return WalkDab(target, stencil, center, [&](const DabPlace& place) {
        const bool goes = limit == EraserLimit::Everything || ColorStep(place.pixel, sample) < tolerance;
        return goes ? WithAlphaOf(place.pixel, 0) : place.pixel;
    });
}

// It is taken to the lower left of the centre. Where that place has met another colour, most likely the
// object that is being freed, the centre decides: that is what the user points at.
QRgb NextEraserSample(const QImage& before, const Stencil& stencil, QPoint center, QRgb last, int tolerance) {
    const QSize tip = stencil.Tip().size();
    const QRgb beside = NearestPixel(before, center + QPoint(-tip.width() / 3, tip.height() / 3));
    return ColorStep(beside, last) < tolerance ? beside : NearestPixel(before, center);
}

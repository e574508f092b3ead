#include "core/brush/toning.h"

#include <algorithm>

#include "core/color/hsl.h"

namespace {

int ToneWeight(QRgb color, ToneRange range, int exposure) {
    const int most = std::max({qRed(color), qGreen(color), qBlue(color)});
    if (range == ToneRange::Shadows) return (255 - most) * exposure / 255;
    return range == ToneRange::Midtones ? most / 2 : (qRed(color) + qGreen(color) + qBlue(color)) / 3;
}

// Each channel moves towards its double, less `lowered`.
QRect RenderTone(const StrokeTarget& target, const Stencil& stencil, QPoint center, ToneRange range,
                 int exposure, int lowered) {
    const auto goal = [lowered](int v) { return ClampToByte(2 * v - lowered); };
    return WalkDab(target, stencil, center, [&](const DabPlace& place) {
        const QRgb was = PixelOf(target.before, place.at);
        return MixColors(was, qRgb(goal(qRed(was)), goal(qGreen(was)), goal(qBlue(was))),
                         ToneWeight(was, range, exposure));
    });
}

}  // namespace

QRect RenderDodge(const StrokeTarget& target, const Stencil& stencil, QPoint center, ToneRange range,
                  int exposure) {
    return RenderTone(target, stencil, center, range, exposure, 0);
}

QRect RenderBurn(const StrokeTarget& target, const Stencil& stencil, QPoint center, ToneRange range,
                 int exposure) {
    return RenderTone(target, stencil, center, range, exposure, 255);
}

QRect RenderSponge(const StrokeTarget& target, const Stencil& stencil, QPoint center, SpongeMode mode,
                   int flow) {
    const int factor = (mode == SpongeMode::Saturate ? 100 + flow : 100 - flow) * 128 / 100;
    return WalkDab(target, stencil, center, [&](const DabPlace& place) {
        const QRgb was = PixelOf(target.before, place.at);
        HslColor hsl = RgbToHsl(was);
        hsl.saturation = factor * hsl.saturation / 128;
        return HslToRgb(hsl, qAlpha(was));
    });
}

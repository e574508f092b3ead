#include "core/brush/toning.h"

#include <algorithm>
#include <cstdlib>

#include "core/color/hsl.h"

namespace {

int ToneWeight(QRgb color, ToneRange range, int exposure) {
    const int most = StrongestChannel(color);
    if (range == ToneRange::Shadows) return (255 - most) * exposure / 255;
    return range == ToneRange::Midtones ? most / 2 : MeanGrey(color);
}

// Each place moves towards `toned(its colour before the stroke)`: wholly in the inner half of the dab, and
// from there less and less, so that a stroke has no hard rim. No dab takes back what a nearer one has done.
template <class Toned>
QRect WalkToning(const StrokeTarget& target, const Stencil& stencil, QPoint center, const Toned& toned) {
    return WalkDab(target, stencil, center, [&](const DabPlace& place) {
        const QRgb was = PixelOf(target.before, place.at);
        const auto change = [was](QRgb c) {
            return std::abs(qRed(c) - qRed(was)) + std::abs(qGreen(c) - qGreen(was)) +
                   std::abs(qBlue(c) - qBlue(was));
        };
        const QRgb wanted =
            MixColorsRounded(was, toned(was), std::min(255, stencil.Fade(2 * 255, place.distance)));
        return change(wanted) > change(place.pixel) ? wanted : place.pixel;
    });
}

// Each channel moves towards its double, less `lowered`.
QRect RenderTone(const StrokeTarget& target, const Stencil& stencil, QPoint center, ToneRange range,
                 int exposure, int lowered) {
    const auto goal = [lowered](int v) { return ClampToByte(2 * v - lowered); };
    return WalkToning(target, stencil, center, [&](QRgb was) {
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
    return WalkToning(target, stencil, center, [&](QRgb was) {
        HslColor hsl = RgbToHsl(was);
        hsl.saturation = factor * hsl.saturation / 128;
        return HslToRgb(hsl, qAlpha(was));
    });
}

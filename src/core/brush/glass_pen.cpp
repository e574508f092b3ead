/*
 * Draws each rim colour along its ray to the centre with one strength all the way, ignoring the
 * fade that WalkRays offers.
 */
#include "core/brush/glass_pen.h"

QRect RenderGlassPen(const StrokeTarget& target, const Stencil& stencil, QPoint center, const QImage& source,
                     int strength) {
    constexpr int kReplacesAbove = 250;
    return WalkRays(target, stencil, center, [&](QPoint rim) {
        // The colour is read once, before the ray writes anything, so its own pixels can't alter
        // it when the source is the layer itself.
        return [strength, color = NearestPixel(source, rim)](QRgb pixel, int) {
            return strength > kReplacesAbove ? color
                                             : MixColorsRounded(pixel, color, strength * qAlpha(color) / 255);
        };
    });
}

/*
 * Draws a glow inside a selection or around it with one routine. Each pixel gets step, length and
 * mask from its ray, turns them through the contour into a strength and takes its colour from a
 * table of shades. The inner glow is blended into the pixel, the outer one is laid through the
 * surroundings. Grain comes last, on the blended colour.
 */
#include "core/style/glows.h"

#include "core/style/inward_rays.h"

namespace {

constexpr int kShades = 2048;

enum class Side { Inner, Outer };

int ShapedRamp(const Glow& glow, Side side, const RayPlace& place) {
    // Both settings are per cent, hence 10000: range 50, decay 50 and a length of 100 give a ramp
    // of 25.
    int ramp = glow.range * glow.decay * place.length / 10000;
    if (side == Side::Inner) {
        if (!glow.centred) ramp = std::max(1, ramp);  // or all of it would count as edge
        return glow.contour.Mirrored(
            RampAt(glow.centred ? place.step : std::max(0.f, ramp - place.step), ramp, glow.opacity));
    }
    // The inner side turns the step around before the ramp; the outer one turns the finished level
    // around within `opacity`.
    const int rising = RampAt(place.step, ramp, glow.opacity);
    return glow.contour(glow.centred ? rising : glow.opacity - rising);
}

// By `weight` of 255 parts.
QRgb Jittered(QRgb color, int amount, int weight, Random& chance) {
    const auto moved = [&](int c) { return ClampToByte(c + RandomOffset(chance, amount) * weight / 255); };
    // These initialisers run in order, so the random draws go to red, green, then blue. As
    // arguments of one call their order would be open.
    const int red = moved(qRed(color)), green = moved(qGreen(color)), blue = moved(qBlue(color));
    return qRgba(red, green, blue, qAlpha(color));
}

// The outer glow has surroundings, the inner one has none.
void RenderGlow(QImage& picture, const Surroundings* around, const CObjSelect& selection, const Glow& glow,
                const Random& random) {
    const Side side = around ? Side::Outer : Side::Inner;
    const InwardRays rays(selection, around ? glow.size : 0);
    const SelectedPixels selected(selection);
    const Blend mode = ModeAt(ModeList::Pixel, glow.mode);
    // A single colour fills the whole table too, so the lookup needs no second case.
    const std::vector<QRgb> shades =
        glow.useGradient ? glow.gradient.BuildColourTable(kShades) : std::vector(kShades, glow.color);
    ForEachPixelIn(picture, rays.Box(), random, [&](QRgb& pixel, int x, int y, Random& chance) {
        if (around ? around->IsHidden(pixel, x, y) : !selected(x, y)) return;
        const RayPlace place = rays.At(x, y);
        if (place.mask == 0) return;
        const int strength =
            StrengthOf(ShapedRamp(glow, side, place), glow.noise, glow.opacity, place.mask, chance);
        // Step 5 of a length of 20 gives shade 512. The cap below catches a step that reaches the
        // full length.
        const int shade = static_cast<int>(place.step * kShades / std::max(place.length, 1));
        const QRgb color = shades[std::min(shade, kShades - 1)];
        if (!around) pixel = Tint(mode, pixel, color, strength);
        QRgb& lit = around ? around->Lay(pixel, x, y, mode, color, strength) : pixel;
        if (glow.jitter == 0 || strength == 0) return;
        // Beside a shape, the grain is already as faint as the glow that makes up the pixel.
        const int seen = around ? std::max(qAlpha(lit), 1) : 255;
        // Strength 64 gives a weight of 128 inside a shape; beside it, over an alpha of 64, the
        // weight is capped at 255.
        lit = Jittered(lit, glow.jitter, std::min(2 * strength * 255 / seen, 255), chance);
    });
}

}  // namespace

void RenderInnerGlow(QImage& picture, const CObjSelect& selection, const Glow& glow, const Random& random) {
    RenderGlow(picture, nullptr, selection, glow, random);
}

void RenderOuterGlow(QImage& picture, const Surroundings& around, const CObjSelect& selection,
                     const Glow& glow, const Random& random) {
    RenderGlow(picture, &around, selection, glow, random);
}

/*
 * Turns each setting into a rule for a pixel or a table for a channel, and leaves the walk over
 * the picture to the shared passes.
 */
#include "core/adjust/recolor.h"

#include "core/picture/pixel_pass.h"

namespace {

// Leaves bare numbers from 0 to 255 instead of colours, to be used as indices.
VEMO_WIDE void GraysOf(QRgb* colors, int count) {
    for (int i = 0; i < count; ++i) colors[i] = GreyLevel(colors[i]);
}

}  // namespace

void Desaturate(QImage& picture) {
    // The product copies the grey into all three channels: 0x80 becomes 0x808080.
    ChangePixels(picture, [](QRgb c) { return WithAlphaOf(QRgb(GreyLevel(c)) * 0x010101, c); });
}

void Invert(QImage& picture) {
    ChangePixels(
        picture, [](QRgb c) { return c ^ 0x00ffffff; }, Pixels::Visible);
}

void Threshold(QImage& picture, int level) {
    ChangePixels(
        picture, [=](QRgb c) { return WithAlphaOf(GreyLevel(c) > level ? 0x00ffffff : 0, c); },
        Pixels::Visible);
}

void Posterize(QImage& picture, int levels) {
    // 4 levels give a step of 63, so 200 becomes 189 and 255 becomes 252. The clamp keeps the step
    // from 1 to 255.
    const int step = 255 / std::clamp(levels, 1, 255);
    ApplyTables(picture, ChannelTables(TableOf([=](int c) { return c / step * step; })));
}

void Colorize(QImage& picture, QRgb color) {
    const auto tint = [](int channel, int gray) {
        // Black and white stay as they are. For a channel of 255, grey 128 first rises to 191,
        // then falls back to 160.
        const int c = gray + (channel - gray) * gray / 255;
        return c + (gray - c) * gray / 255;
    };
    std::array<QRgb, 256> tones;
    for (int gray = 0; gray < 256; ++gray)
        tones[gray] = qRgb(tint(qRed(color), gray), tint(qGreen(color), gray), tint(qBlue(color), gray));
    ChangeLines(picture, [&](QRgb* colors, int count) {
        GraysOf(colors, count);
        for (int i = 0; i < count; ++i) colors[i] = tones[colors[i]];
    });
}

void TintImage(QImage& picture, QRgb color, int amount) {
    const auto towards = [=](int target) {
        return TableOf([=](int c) { return c + (target - c) * amount / 255.0; });
    };
    ApplyTables(picture, {towards(qRed(color)), towards(qGreen(color)), towards(qBlue(color))},
                Pixels::Visible);
}

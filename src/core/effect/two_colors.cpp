/*
 * Works out the drawn colour for each of the 256 greys once, then looks it up by the mean grey of
 * every visible pixel and blends it over that pixel.
 */
#include "core/effect/two_colors.h"

#include <array>
#include <cstdlib>

#include "core/blend/modes.h"
#include "core/picture/mix_colors.h"
#include "core/picture/pixel_pass.h"

namespace {

constexpr int kBandReach = 30;

// 255 in the middle of a band, 0 beside all of them. Where bands overlap, the lightest counts.
int BandDepth(int grey, int spacing) {
    int depth = 0;
    for (const int band : {1, 3, 5, 7}) {
        const int distance = std::abs(grey - band * spacing);
        // With a spacing of 40, band 7 would lie at 280 and is left out.
        if (distance >= kBandReach || (band >= 5 && band * spacing >= 255)) continue;
        // Band 7 rounds the other way: at distance 1 it gives 247, the others 246.
        depth = band == 7 ? 255 - distance * 255 / kBandReach : (kBandReach - distance) * 255 / kBandReach;
    }
    return depth;
}

}  // namespace

void ComposeTwoColors(QImage& picture, const TwoColorOptions& options) {
    std::array<QRgb, 256> byGrey;
    for (int grey = 0; grey < 256; ++grey) {
        const int depth = BandDepth(grey, 10 * options.step);
        // The part is 256 at depth 0, 0 at depth 128 and 254 at depth 255, so the background shows
        // most around the half-way depth.
        const QRgb color = MixColorsByPart(options.background, options.foreground, 2 * std::abs(depth - 128));
        byGrey[grey] = MixColorsByPart(color, 0, depth) | 0xff000000;
    }
    const Blend mode = ModeAt(ModeList::Pixel, options.modeRow);
    const int weight = PercentToByte(options.opacity);
    ChangePixels(
        picture,
        [&](QRgb pixel) {
            const QRgb drawn = byGrey[MeanGrey(pixel)];
            return mode == Blend::Normal ? MixColorsByPart(pixel, drawn, weight)
                                         : BlendColor(mode, drawn, pixel, 255 - weight);
        },
        Pixels::Visible);
}

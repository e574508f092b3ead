#include "core/adjust/shadow_highlight.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

#include "core/adjust/tone.h"

namespace {

// Stretches a value between two points. A black point at or above the white one would turn the tones over.
int Stretch(int c, int black, int white) {
    black = std::min(black, white - 1);
    return ClampToByte(static_cast<double>(c - black) / (white - black) * 255 + 0.5);
}

}  // namespace

void ShadowHighlight(QImage& picture, const ShadowHighlightOptions& options) {
    const double lift = options.shadowAmount / 100.0, shadow = options.shadowThreshold / 100.0;
    // A slider below its middle presses the other way, and hands over a threshold below 0 with it.
    const double press = options.highlightAmount / 100.0,
                 light = std::abs(options.highlightThreshold) / 100.0;
    const ByteTable brightness = BrightnessTable(options.brightness),
                    contrast = ContrastTable(options.contrast);

    // What becomes of a channel depends on its value and on the pixel's lightness, which has 511 values.
    std::vector<ByteTable> tables(511);
    ForEachRow(511, [&](int sum) {
        const double lightness = sum / 510.0;
        // Amounts and clips fade towards their threshold, where they would else draw a contour.
        const double dark = lightness < shadow ? (shadow - lightness) / shadow : 0;
        const double bright = lightness > light ? (lightness - light) / lightness : 0;
        tables[sum] = TableOf([&](int c) {
            c = Stretch(c, static_cast<int>(options.shadowBlack * 255 * dark),
                        static_cast<int>(255 - lift * 180 * dark));
            c = Stretch(c, static_cast<int>(std::min(press * 158 * bright, 158.0)),
                        255 - static_cast<int>(options.highlightWhite * 255 * bright));
            return int(contrast[brightness[c]]);
        });
    });
    ChangePixels(
        picture,
        [&](QRgb c) {
            const int min = WeakestChannel(c), max = StrongestChannel(c);
            const ByteTable& table = tables[min + max];
            return qRgba(table[qRed(c)], table[qGreen(c)], table[qBlue(c)], qAlpha(c));
        },
        Pixels::Visible);
}

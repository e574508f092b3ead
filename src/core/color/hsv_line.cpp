/*
 * Turns rows of colours into hue, saturation and value and back without branching. The constructor
 * of HsvLine fills its three arrays through ToHsv; whoever changes them can hand them to
 * HsvToColors, while SaturationsAndValues spares the work for hues. Nothing here checks counts or
 * limits values, so callers must keep to kLine colours for an HsvLine and to the ranges that
 * HsvToColors expects.
 */
#include "core/color/hsv_line.h"

#include <algorithm>

#include "core/base/wide.h"

// The formulas of CColorTriple, with masks in place of branches: a mask is -1 where something holds, else 0.

namespace {

VEMO_WIDE void ToHsv(const QRgb* colors, int* hue, int* saturation, int* value, int count) {
    for (int i = 0; i < count; ++i) {
        const int r = colors[i] >> 16 & 255, g = colors[i] >> 8 & 255, b = colors[i] & 255;
        const int max = std::max(std::max(r, g), b), delta = max - std::min(std::min(r, g), b);
        const int difference = r == max ? g - b : g == max ? b - r : r - g;
        const int third = r == max ? 0 : g == max ? 2 : 4;
        // Only a red maximum can give a negative angle. The full turn is added before the cut:
        // 255, 0, 128 gives -30.1 + 360 = 329.9 and so 329, where cutting first would give 330.
        const int turn = ((difference < 0) & (r == max)) ? 360 : 0;
        // For a grey the difference is 0 and red counts as the maximum, so the hue becomes 0; the
        // 1 only prevents a division by zero.
        const int degrees =
            static_cast<int>((static_cast<double>(difference) / std::max(1, delta) + third) * 60 + turn);
        hue[i] = degrees == 360 ? 0 : degrees;
        saturation[i] = static_cast<int>(static_cast<double>(delta) / std::max(1, max) * 255);
        value[i] = max;
    }
}

}  // namespace

VEMO_WIDE void SaturationsAndValues(const QRgb* colors, int* saturation, int* value, int count) {
    for (int i = 0; i < count; ++i) {
        const int r = colors[i] >> 16 & 255, g = colors[i] >> 8 & 255, b = colors[i] & 255;
        const int max = std::max(std::max(r, g), b), delta = max - std::min(std::min(r, g), b);
        saturation[i] = static_cast<int>(static_cast<double>(delta) / std::max(1, max) * 255);
        value[i] = max;
    }
}

HsvLine::HsvLine(const QRgb* colors, int count) {
    ToHsv(colors, hue, saturation, value, count);
}

VEMO_WIDE void HsvToColors(const int* hue, const int* saturation, const int* value, QRgb* colors, int count) {
    for (int i = 0; i < count; ++i) {
        const int h = hue[i], v = value[i];
        const double chroma = saturation[i] * v / 255.0, low = v - chroma;

        // The sixth of the circle tells which channel is the value, which the lowest, which lies between.
        const int first = -(h <= 60), second = -((h > 60) & (h < 120)), third = -((h >= 120) & (h < 180)),
                  fourth = -((h >= 180) & (h < 240)), fifth = -((h >= 240) & (h <= 300)), sixth = -(h > 300);
        // Exactly one of the six masks is set, so the ORs below pick one value per channel. Hues
        // 60 and 300 belong to the first and fifth sixth, as in CColorTriple.
        const int besideRed = first | sixth;
        const int fromRed = (first & h) | (sixth & (360 - h));
        // Hue 90 lies in the second sixth: center 2, sign -1, so (1.5 - 2) * -1 gives half the
        // chroma.
        const int center = 4 + 2 * (first | second | third), sign = 1 + 2 * (second | fourth);
        // Beside red the chroma is multiplied before the division by 60, in the order CColorTriple
        // uses; another order could round differently and change a result once it is cut.
        const double part = (besideRed ? chroma * fromRed : h) / 60;
        const int between = static_cast<int>(low + (besideRed ? part : chroma * ((part - center) * sign)));
        const int lowest = static_cast<int>(low);
        const int r = (besideRed & v) | ((second | fifth) & between) | ((third | fourth) & lowest);
        const int g = ((second | third) & v) | ((first | fourth) & between) | ((fifth | sixth) & lowest);
        const int b = ((fourth | fifth) & v) | ((third | sixth) & between) | ((first | second) & lowest);
        colors[i] = static_cast<QRgb>(r << 16 | g << 8 | b);
    }
}

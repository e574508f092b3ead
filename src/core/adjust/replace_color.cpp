/*
 * Picks out pixels by colour samples, then recolours them or turns the picture into a black and
 * white mask. Both go through ChangeByMatch, which cuts each row into stretches of up to kLine
 * pixels, lets every sample in turn write its marks, and changes the stretch in place. The order
 * of the samples counts, as a later one overrides an earlier. ShiftColor stands apart and works on
 * a single colour.
 */
#include "core/adjust/replace_color.h"

#include <algorithm>
#include <cstdlib>

#include "core/adjust/tone.h"
#include "core/color/color_triple.h"
#include "core/color/hsl.h"

namespace {

VEMO_WIDE void MarkMatches(const QRgb* pixels, int* marks, int count, ColorSample sample) {
    const int mark = sample.takesAway ? 0 : 1;
    for (int i = 0; i < count; ++i) {
        const QRgb c = pixels[i];
        const bool matches = (qAlpha(c) != 0) & (std::abs(qRed(c) - qRed(sample.color)) <= sample.tolerance) &
                             (std::abs(qGreen(c) - qGreen(sample.color)) <= sample.tolerance) &
                             (std::abs(qBlue(c) - qBlue(sample.color)) <= sample.tolerance);
        // A pixel outside this sample keeps its mark, so the last sample that matches decides: one
        // that adds, followed by one that takes away, leaves 0.
        marks[i] = matches ? mark : marks[i];
    }
}

// Every pixel becomes `change(pixel, whether it is matched)`.
template <class Change>
void ChangeByMatch(QImage& picture, const std::vector<ColorSample>& samples, Change change) {
    const Rows rows = WriteRows(picture);
    ForEachRow(rows.Height(), [&](int y) {
        for (int x = 0; x < rows.Width(); x += kLine) {
            QRgb* line = rows[y] + x;
            const int count = std::min(kLine, rows.Width() - x);
            int marks[kLine] = {};
            for (const ColorSample& sample : samples) MarkMatches(line, marks, count, sample);
            for (int i = 0; i < count; ++i) line[i] = change(line[i], marks[i] != 0);
        }
    });
}

}  // namespace

QRgb ShiftColor(QRgb color, int hue, int saturation, int lightness) {
    // What is at rest is left out, so that no conversion costs it a level.
    if (hue != 0 || lightness != 100) {
        const ByteTable light = BrightnessTable(lightness);
        CColorTriple hsv =
            CColorTriple{light[qRed(color)], light[qGreen(color)], light[qBlue(color)]}.RgbToHsv();
        hsv.r = CColorTriple::Of(color).RgbToHsv().r + hue;  // a channel that was cut off must not turn it
        color = hsv.HsvToRgb().ToRgb(qAlpha(color));
    }
    if (saturation == 100) return color;
    HslColor hsl = RgbToHsl(color);
    // Whole 128ths: 150 gives 192 / 128 = 1.5, while 99 gives 126 / 128, a little less than 0.99.
    hsl.saturation *= saturation * 128 / 100 / 128.0;
    return HslToRgb(hsl, qAlpha(color));
}

void ReplaceColor(QImage& picture, const std::vector<ColorSample>& samples, QRgb color) {
    ChangeByMatch(picture, samples,
                  [color](QRgb c, bool matched) { return matched ? WithAlphaOf(color, c) : c; });
}

// Invisible pixels never match and both colours are opaque, so they come out as solid black.
void BuildMask(QImage& picture, const std::vector<ColorSample>& samples) {
    ChangeByMatch(picture, samples,
                  [](QRgb, bool matched) { return matched ? qRgb(255, 255, 255) : qRgb(0, 0, 0); });
}

/*
 * Adjusts brightness, contrast, hue, saturation and sharpness in place. Brightness and contrast
 * become look-up tables, applied before TurnHue changes hue and saturation. ApplyToneAdjustments
 * picks the cheapest pass that will do: its own loop for sharpening, remembered results for hue or
 * saturation, tables alone for the rest, and no pass when all is at rest. AdjustChannels turns
 * each colour once per channel, with that channel's settings, and keeps only that channel of the
 * result.
 */
#include "core/image/tone.h"

#include "core/image/color_triple.h"
#include "core/image/hsl.h"
#include "core/image/pixel_pass.h"

namespace {

// Per cent as a factor over 128; 100 gives 128, which changes nothing.
int Factor(int percent) {
    return percent * 128 / 100;
}

ByteTable BrightnessTable(int percent) {
    return TableOf([f = Factor(percent)](int c) { return c * f / 128; });
}

// Stretches around 128: at 150 per cent the factor is 192, so 160 becomes 32 * 192 / 128 + 128 =
// 176, while 0 gives -64 and is limited to 0.
ByteTable ContrastTable(int percent) {
    return TableOf([f = Factor(percent)](int c) { return (c - 128) * f / 128 + 128; });
}

// What is at rest is left out, so that no conversion costs it a level.
QRgb TurnHue(QRgb color, int hue, int saturation) {
    if (hue != 0) {
        CColorTriple hsv = CColorTriple::Of(color).RgbToHsv();
        hsv.r += hue;
        color = hsv.HsvToRgb().ToRgb(qAlpha(color));
    }
    if (saturation != 100) {
        HslColor hsl = RgbToHsl(color);
        hsl.saturation *= Factor(saturation) / 128.0;
        color = HslToRgb(hsl, qAlpha(color));
    }
    return color;
}

// At strength 5 the whole difference is added: 100 beside 90 becomes 110.
QRgb Sharpen(QRgb color, QRgb next, int strength) {
    const auto channel = [=](int c, int n) { return ClampToByte(c + (c - n) * strength / 5); };
    return qRgba(channel(qRed(color), qRed(next)), channel(qGreen(color), qGreen(next)),
                 channel(qBlue(color), qBlue(next)), qAlpha(color));
}

}  // namespace

void ApplyToneAdjustments(QImage& picture, const ToneOptions& options) {
    const ByteTable light = BrightnessTable(options.brightness), contrast = ContrastTable(options.contrast);
    // Brightness is limited to a byte before contrast sees it: 200 at brightness 150 becomes 255,
    // which contrast 50 then turns into 191.
    const ByteTable table = TableOf([&](int c) { return int(contrast[light[c]]); });
    const bool colors = options.hue != 0 || options.saturation != 100;
    const auto change = [&](QRgb c) {
        c = qRgba(table[qRed(c)], table[qGreen(c)], table[qBlue(c)], qAlpha(c));
        return colors ? TurnHue(c, options.hue, options.saturation) : c;
    };
    if (options.sharpen != 0) {
        const Rows rows = WriteRows(picture);
        // At least the last column is left out, as sharpening reads row[x + 1].
        const int width = rows.Width(), sharpened = width - std::max(1, options.sharpenMargin);
        ForEachRow(rows.Height(), [&](int y) {
            QRgb* row = rows[y];
            // Goes from left to right, so that the neighbour still has its old colour when it is
            // read.
            for (int x = 0; x < width; ++x) {
                if (qAlpha(row[x]) == 0) continue;
                const QRgb c = change(row[x]);
                row[x] = x < sharpened ? Sharpen(c, row[x + 1], options.sharpen) : c;
            }
        });
    } else if (colors) {
        ChangeColors(picture, change, Pixels::Visible);
    } else if (options.brightness != 100 || options.contrast != 100) {
        ApplyTables(picture, ChannelTables(table), Pixels::Visible);
    }
}

void AdjustChannels(QImage& picture, const ChannelToneOptions& options) {
    const ByteTable red = BrightnessTable(options.red.brightness);
    const ByteTable green = BrightnessTable(options.green.brightness);
    const ByteTable blue = BrightnessTable(options.blue.brightness);
    const auto turned = [](QRgb color, const ChannelTone& tone) {
        return TurnHue(color, tone.hue, tone.saturation);
    };
    // Transparent pixels are changed here as well, unlike in ApplyToneAdjustments.
    ChangeColors(picture, [&](QRgb c) {
        c = qRgba(red[qRed(c)], green[qGreen(c)], blue[qBlue(c)], qAlpha(c));
        return qRgba(qRed(turned(c, options.red)), qGreen(turned(c, options.green)),
                     qBlue(turned(c, options.blue)), qAlpha(c));
    });
}

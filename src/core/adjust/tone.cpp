/*
 * Changes brightness, contrast, hue, saturation and sharpness of a picture. Brightness and
 * contrast are table lookups per channel; hue and saturation need the whole colour and follow in
 * TurnHue, after the tables. ApplyToneAdjustments picks one of three ways through the picture,
 * depending on which options are set, while AdjustChannels turns a copy for each channel and puts
 * the results together. The buffers on the stack hold kLine pixels, so no stretch may be longer.
 */
#include "core/adjust/tone.h"

#include "core/color/hsl.h"
#include "core/color/hsv_line.h"

namespace {

// Per cent as a factor over 128; 100 gives 128, which changes nothing.
int Factor(int percent) {
    return percent * 128 / 100;
}

// qRgb makes the result opaque, so a caller that needs the old alpha has to put it back.
void LookUp(QRgb* colors, const ByteTable& red, const ByteTable& green, const ByteTable& blue, int count) {
    for (int i = 0; i < count; ++i)
        colors[i] = qRgb(red[qRed(colors[i])], green[qGreen(colors[i])], blue[qBlue(colors[i])]);
}

VEMO_WIDE void Saturate(QRgb* colors, double factor, int count) {
    for (int i = 0; i < count; ++i) {
        HslColor hsl = RgbToHsl(colors[i]);
        hsl.saturation *= factor;
        colors[i] = HslToRgb(hsl);
    }
}

// What is at rest is left out, so that no conversion costs it a level.
void TurnHue(QRgb* colors, int hue, int saturation, int count) {
    if (hue != 0) {
        HsvLine hsv(colors, count);
        // Brings a turn either way into 0 … 359, so -30 becomes 330. The next line wraps once: hue
        // 300 takes 330 - 360 and ends at 270, hue 20 takes 330 and ends at 350.
        const int turn = (hue % 360 + 360) % 360;
        for (int i = 0; i < count; ++i) hsv.hue[i] += hsv.hue[i] + turn < 360 ? turn : turn - 360;
        HsvToColors(hsv.hue, hsv.saturation, hsv.value, colors, count);
    }
    if (saturation != 100) Saturate(colors, Factor(saturation) / 128.0, count);
}

QRgb Sharpen(QRgb color, QRgb next, int strength) {
    // With strength 2, 100 beside 90 becomes 100 + 10 * 2 / 5 = 104; equal neighbours stay as they
    // are.
    const auto channel = [=](int c, int n) { return ClampToByte(c + (c - n) * strength / 5); };
    return qRgba(channel(qRed(color), qRed(next)), channel(qGreen(color), qGreen(next)),
                 channel(qBlue(color), qBlue(next)), qAlpha(color));
}

}  // namespace

ByteTable BrightnessTable(int percent) {
    return TableOf([f = Factor(percent)](int c) { return c * f / 128; });
}

ByteTable ContrastTable(int percent) {
    // Distances from 128 are scaled, so 128 itself stays. At 150 per cent f is 192, and 100
    // becomes -28 * 192 / 128 + 128 = 86.
    return TableOf([f = Factor(percent)](int c) { return (c - 128) * f / 128 + 128; });
}

void ApplyToneAdjustments(QImage& picture, const ToneOptions& options) {
    const ByteTable light = BrightnessTable(options.brightness), contrast = ContrastTable(options.contrast);
    const ByteTable table = TableOf([&](int c) { return int(contrast[light[c]]); });
    const bool colors = options.hue != 0 || options.saturation != 100;
    const auto change = [&](QRgb* line, int count) {
        LookUp(line, table, table, table, count);
        if (colors) TurnHue(line, options.hue, options.saturation, count);
    };
    if (options.sharpen != 0) {
        const Rows rows = WriteRows(picture);
        // The margin counts as 1 at least, because the last column has no pixel on its right to
        // read.
        const int width = rows.Width(), sharpened = width - std::max(1, options.sharpenMargin);
        ForEachRow(rows.Height(), [&](int y) {
            QRgb* row = rows[y];
            QRgb line[kLine];
            for (int left = 0; left < width; left += kLine) {
                const int count = std::min(kLine, width - left);
                std::copy_n(row + left, count, line);
                change(line, count);
                for (int x = left; x < left + count; ++x) {
                    if (qAlpha(row[x]) == 0) continue;
                    // The lookup has dropped the alpha, so it comes from the row, where this pixel
                    // is not yet overwritten.
                    const QRgb c = WithAlphaOf(line[x - left], row[x]);
                    row[x] = x < sharpened ? Sharpen(c, row[x + 1], options.sharpen) : c;
                }
            }
        });
    } else if (colors) {
        ChangeLines(picture, change, Pixels::Visible);
    } else if (options.brightness != 100 || options.contrast != 100) {
        // With every option at rest not even this branch is taken, and the picture isn't touched.
        ApplyTables(picture, ChannelTables(table), Pixels::Visible);
    }
}

void AdjustChannels(QImage& picture, const ChannelToneOptions& options) {
    const ByteTable red = BrightnessTable(options.red.brightness);
    const ByteTable green = BrightnessTable(options.green.brightness);
    const ByteTable blue = BrightnessTable(options.blue.brightness);
    // Each channel comes from a picture turned for it alone.
    const auto turn = [](QRgb* colors, const QRgb* from, const ChannelTone& tone, QRgb channel, int count) {
        if (tone.hue == 0 && tone.saturation == 100) return;
        QRgb turned[kLine];
        std::copy_n(from, count, turned);
        TurnHue(turned, tone.hue, tone.saturation, count);
        // `channel` is the bit mask of one channel; the other bits, alpha among them, stay as they
        // are in `colors`.
        for (int i = 0; i < count; ++i) colors[i] = (colors[i] & ~channel) | (turned[i] & channel);
    };
    ChangeLines(picture, [&](QRgb* colors, int count) {
        LookUp(colors, red, green, blue, count);
        // Each turn starts from this copy, since `colors` may already hold red's result when green
        // is worked out.
        QRgb before[kLine];
        std::copy_n(colors, count, before);
        turn(colors, before, options.red, 0xff0000, count);
        turn(colors, before, options.green, 0x00ff00, count);
        turn(colors, before, options.blue, 0x0000ff, count);
    });
}

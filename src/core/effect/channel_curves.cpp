/*
 * Looks up each pixel in a 256-entry curve after turning it into inks, into hue, saturation and
 * value, or into a single tone, and turns the outcome back into colour. Components that were not
 * chosen go through a straight table, so one loop serves every choice. Alpha is carried over in
 * all three ways.
 */
#include "core/effect/channel_curves.h"

#include <algorithm>

#include "core/color/hsv_line.h"

namespace {

// Inks with all that is common to the three colours in the black one.
void ApplyToInks(QImage& picture, const ByteTable& curve, CurveChannel channel) {
    const ByteTable straight = TableOf([](int i) { return i; });
    const auto tableOf = [&](CurveChannel ink) {
        return channel == CurveChannel::Cmyk || channel == ink ? curve : straight;
    };
    const ByteTable cyan = tableOf(CurveChannel::Cyan), magenta = tableOf(CurveChannel::Magenta),
                    yellow = tableOf(CurveChannel::Yellow), black = tableOf(CurveChannel::Black);
    ChangePixels(picture, [&](QRgb p) {
        // Black ink is what the strongest channel lacks to 255, and each coloured ink is what its
        // channel lacks to the strongest. (200, 150, 100) has black 55, cyan 0, magenta 50 and
        // yellow 100; a black curve that turns 55 into 75 gives (180, 130, 80).
        const int lightest = StrongestChannel(p), paper = 255 - black[255 - lightest];
        // Raised inks can add up to more than the paper has left, hence the floor at 0.
        return qRgba(std::max(0, paper - cyan[lightest - qRed(p)]),
                     std::max(0, paper - magenta[lightest - qGreen(p)]),
                     std::max(0, paper - yellow[lightest - qBlue(p)]), qAlpha(p));
    });
}

void ApplyToHsv(QImage& picture, const ByteTable& curve, CurveChannel channel) {
    const auto runsOver = [channel](CurveChannel of) {
        return channel == CurveChannel::Hsv || channel == of;
    };
    // One new number for each old one; a hue that the curve leaves in its place keeps its degrees.
    std::array<int, 360> hues;
    for (int i = 0; i < 360; ++i) {
        const int place = i * 255 / 360;
        // Hue 121 has place 85, which would come back as 120 even from a straight curve. If the
        // curve turns 85 into 100, the hue becomes 141.
        hues[i] = runsOver(CurveChannel::Hue) && curve[place] != place ? curve[place] * 360 / 255 : i;
    }
    const ByteTable straight = TableOf([](int i) { return i; });
    ByteTable saturations = runsOver(CurveChannel::Saturation) ? curve : straight;
    saturations[0] = 0;  // a grey has no hue, and would turn red
    const ByteTable values = runsOver(CurveChannel::Value) ? curve : straight;

    const Rows rows = WriteRows(picture);
    ForEachRow(rows.Height(), [&](int y) {
        // The buffers hold kLine pixels, so a row is done in pieces and the last may be shorter.
        for (int x = 0; x < rows.Width(); x += kLine) {
            QRgb* line = rows[y] + x;
            const int count = std::min(kLine, rows.Width() - x);
            HsvLine hsv(line, count);
            // The way to these numbers and back loses a little: only pixels that change take it.
            QRgb mask[kLine], result[kLine];
            for (int i = 0; i < count; ++i) {
                const int hue = hues[hsv.hue[i]], saturation = saturations[hsv.saturation[i]],
                          value = values[hsv.value[i]];
                const bool same =
                    (hue == hsv.hue[i]) & (saturation == hsv.saturation[i]) & (value == hsv.value[i]);
                // The top byte stays out of the mask, so alpha comes from the old pixel either
                // way.
                mask[i] = same ? 0 : 0x00ffffff;
                hsv.hue[i] = hue, hsv.saturation[i] = saturation, hsv.value[i] = value;
            }
            HsvToColors(hsv.hue, hsv.saturation, hsv.value, result, count);
            for (int i = 0; i < count; ++i) line[i] = (line[i] & ~mask[i]) | (result[i] & mask[i]);
        }
    });
}

}  // namespace

void ApplyChannelTable(QImage& picture, const ByteTable& curve, CurveChannel channel) {
    // Relies on the order of the enum: the inks stand before Hsv.
    if (channel <= CurveChannel::Black)
        ApplyToInks(picture, curve, channel);
    else
        ApplyToHsv(picture, curve, channel);
}

void ApplyGreyContrastTable(QImage& picture, const ByteTable& curve) {
    ChangePixels(picture, [&](QRgb p) {
        const int tone = (qRed(p) + (255 - qGreen(p)) + (255 - qBlue(p))) / 3;
        // Keeps the division below from meeting a zero, as pure cyan would give.
        if (tone == 0) return p;
        // 128 stands for no change. (200, 100, 50) has tone 186; a curve that halves it to 93
        // gives factor 64, and red goes from 200 to 164.
        const int factor = curve[tone] * 128 / tone;
        const auto scale = [factor](int c) { return ClampToByte((c - 128) * factor / 128 + 128); };
        return qRgba(scale(qRed(p)), scale(qGreen(p)), scale(qBlue(p)), qAlpha(p));
    });
}

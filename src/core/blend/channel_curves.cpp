/*
 * Sends the colours of a picture through a lookup table, pixel by pixel. ApplyChannelTable picks
 * the colour model by the channel: inks, or hue, saturation and value, each reckoned from RGB and
 * back. ApplyGreyContrastTable uses the table to find a contrast for each pixel instead.
 */
#include "core/blend/channel_curves.h"

#include <algorithm>

#include "core/image/color_triple.h"

namespace {

// Inks with all that is common to the three colours in the black one.
void ApplyToInks(QImage& picture, const ByteTable& curve, CurveChannel channel) {
    const bool all = channel == CurveChannel::Cmyk;
    const auto change = [&](int ink, CurveChannel of) { return all || channel == of ? curve[ink] : ink; };
    ChangePixels(picture, [&](QRgb p) {
        // Black is the smallest ink, so the others can't fall below 0 as places in the table:
        // (200, 100, 50) gives black 55 and inks 0, 100 and 150.
        const int black = 255 - std::max({qRed(p), qGreen(p), qBlue(p)});
        const int newBlack = change(black, CurveChannel::Black);
        const auto color = [&](int value, CurveChannel of) {
            // After the curve an ink and the black may exceed 255 together; the colour then stops
            // at 0.
            return 255 - std::min(255, change(255 - value - black, of) + newBlack);
        };
        return qRgba(color(qRed(p), CurveChannel::Cyan), color(qGreen(p), CurveChannel::Magenta),
                     color(qBlue(p), CurveChannel::Yellow), qAlpha(p));
    });
}

void ApplyToHsv(QImage& picture, const ByteTable& curve, CurveChannel channel) {
    const auto runsOver = [channel](CurveChannel of) {
        return channel == CurveChannel::Hsv || channel == of;
    };
    const bool hue = runsOver(CurveChannel::Hue), saturation = runsOver(CurveChannel::Saturation),
               value = runsOver(CurveChannel::Value);
    ChangePixels(picture, [&](QRgb p) {
        const CColorTriple old = CColorTriple::Of(p).RgbToHsv();
        CColorTriple hsv = old;
        const int place = old.r * 255 / 360;
        // Skipped where the table keeps the place, as scaling alone would shift the hue: 100 gives
        // place 70, which gives 98.
        if (hue && curve[place] != place) hsv.r = curve[place] * 360 / 255;
        if (saturation) hsv.g = curve[old.g];
        if (value) hsv.b = curve[old.b];
        // The way to these numbers and back loses a little: only pixels that change take it.
        if (hsv.r == old.r && hsv.g == old.g && hsv.b == old.b) return p;
        return hsv.HsvToRgb().ToRgb(qAlpha(p));
    });
}

}  // namespace

void ApplyChannelTable(QImage& picture, const ByteTable& curve, CurveChannel channel) {
    // Relies on the order of the enumeration: the ink channels come first and Black is the last of
    // them.
    if (channel <= CurveChannel::Black)
        ApplyToInks(picture, curve, channel);
    else
        ApplyToHsv(picture, curve, channel);
}

void ApplyGreyContrastTable(QImage& picture, const ByteTable& curve) {
    ChangePixels(picture, [&](QRgb p) {
        const int tone = (qRed(p) + (255 - qGreen(p)) + (255 - qBlue(p))) / 3;
        if (tone == 0) return p;
        // The contrast in 128ths: a tone of 100 that the table raises to 150 gives 192, which
        // moves a channel of 178 to 203.
        const int factor = curve[tone] * 128 / tone;
        const auto scale = [factor](int c) { return ClampToByte((c - 128) * factor / 128 + 128); };
        return qRgba(scale(qRed(p)), scale(qGreen(p)), scale(qBlue(p)), qAlpha(p));
    });
}

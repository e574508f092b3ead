#pragma once

#include <algorithm>

#include "core/picture/mix_colors.h"
#include "core/picture/pixel_pass.h"

// The filters' two measures of brightness and their ways to mix. MixColors and MixColorsByWeight differ by a
// level, and each effect has its look from the one that it takes.

inline int ChannelSum(QRgb color) {
    return qRed(color) + qGreen(color) + qBlue(color);
}
inline int MeanGrey(QRgb color) {
    return ChannelSum(color) / 3;
}
// The V of HSV.
inline int ValueOf(QRgb color) {
    return std::max(std::max(qRed(color), qGreen(color)), qBlue(color));
}

// `channel(c)` for red, green and blue, limited to 0 … 255. The alpha stays.
template <class Channel>
QRgb MapChannels(QRgb color, Channel&& channel) {
    return qRgba(ClampToByte(channel(qRed(color))), ClampToByte(channel(qGreen(color))),
                 ClampToByte(channel(qBlue(color))), qAlpha(color));
}
// The same with the channels of a second colour: `channel(c, other)`.
template <class Channel>
QRgb MapChannels(QRgb color, QRgb other, Channel&& channel) {
    return qRgba(ClampToByte(channel(qRed(color), qRed(other))),
                 ClampToByte(channel(qGreen(color), qGreen(other))),
                 ClampToByte(channel(qBlue(color), qBlue(other))), qAlpha(color));
}

// As MixColors, by `part` of `whole` (at most 25500); a larger part overshoots, a negative one leads away.
inline QRgb Toward(QRgb from, QRgb to, int part, int whole = 255) {
    return MapChannels(from, to, [=](int c, int t) {
        return static_cast<int>(static_cast<float>(c * whole + (t - c) * part) / static_cast<float>(whole));
    });
}

// The sum of the halves of each channel; the alpha is 0.
inline QRgb AverageColor(QRgb a, QRgb b) {
    return (a >> 1 & 0x7f7f7f) + (b >> 1 & 0x7f7f7f);
}

// A mix by 256ths; the low byte of `weight` is the share of `b`. The alpha means nothing.
inline QRgb MixColorsByWeight(QRgb a, QRgb b, int weight) {
    const int t = weight & 255;
    switch (t) {
        case 0:
            return a;
        case 64:
            return AverageColor(a, AverageColor(a, b));
        case 128:
            return AverageColor(b, a);
        case 191:
            return AverageColor(b, AverageColor(b, a));
        case 255:
            return b;
    }
    const auto mix = [=](QRgb channels) {
        return ((b & channels) * t + (a & channels) * (255 - t)) >> 8 & channels;
    };
    return mix(0xff00ff) | mix(0x00ff00);
}

// The same for pixels: the alpha is that of `a`.
inline QRgb BlendColorAlpha(QRgb a, QRgb b, int weight) {
    return WithAlphaOf(MixColorsByWeight(a, b, weight), a);
}

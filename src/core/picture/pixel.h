#pragma once

#include <QRgb>
#include <algorithm>

#include "core/base/wide.h"

// What is asked of one pixel, or of one of its bytes.

inline int ClampToByte(int value) {
    return value < 0 ? 0 : value > 255 ? 255 : value;
}
VEMO_INLINE int ClampToByte(double value) {
    const double least = value > 0.0 ? value : 0.0;
    return static_cast<int>(least < 255.0 ? least : 255.0);
}

// Controls show per cent, formulas take parts of 255.
inline int PercentToByte(int percent) {
    return percent * 255 / 100;
}
// The same by the factor 2.55, which as a binary fraction falls a little short: 100 % is 254.
inline int PercentToByteBelowFull(double percent) {
    return static_cast<int>(percent * 2.55);
}

// Grey of a colour: (R·30 + G·59 + B·11) / 100. The division is written so that several pixels go at a time;
// it is exact up to 43698.
inline int GreyLevel(QRgb c) {
    return (qRed(c) * 30 + qGreen(c) * 59 + qBlue(c) * 11) * 5243 >> 19;
}

inline int ChannelSum(QRgb color) {
    return qRed(color) + qGreen(color) + qBlue(color);
}
inline int MeanGrey(QRgb color) {
    return ChannelSum(color) / 3;
}
// The V of HSV.
inline int StrongestChannel(QRgb color) {
    return std::max(std::max(qRed(color), qGreen(color)), qBlue(color));
}
inline int WeakestChannel(QRgb color) {
    return std::min(std::min(qRed(color), qGreen(color)), qBlue(color));
}

inline QRgb WithAlpha(QRgb color, int alpha) {
    return (color & 0x00ffffff) | static_cast<QRgb>(alpha) << 24;
}
// The colour of one pixel with the alpha of another.
inline QRgb WithAlphaOf(QRgb color, QRgb other) {
    return (color & 0x00ffffff) | (other & 0xff000000);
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

#pragma once

#include "core/picture/pixel.h"

// `from` moved towards `to` by `weight` (0 … 255) of 255 parts; its alpha stays. The ways differ in how they
// round, by one level at most.

// Each channel is rounded down, after `bias`/255 is added.
inline QRgb MixColors(QRgb from, QRgb to, int weight, int bias = 0) {
    // Two channels go through one multiplication.
    const auto mix = [=](QRgb a, QRgb b) {
        constexpr QRgb kPair = 0x00ff00ff, kOnes = 0x00010001;
        const QRgb sum = (a & kPair) * (255 - weight) + (b & kPair) * weight + bias * kOnes;
        return (sum + kOnes + (sum >> 8 & kPair)) >> 8 & kPair;
    };
    return ((mix(from, to) | mix(from >> 8, to >> 8) << 8) & RGB_MASK) | (from & ~RGB_MASK);
}

// To the nearest, for tools that work on their own results again and again: rounding down would darken
// whatever is rubbed.
inline QRgb MixColorsRounded(QRgb from, QRgb to, int weight) {
    return MixColors(from, to, weight, 127);
}

// Back towards `from`: what is less than a level moves nothing.
inline int MixLevelsRoundedBack(int from, int to, int weight) {
    return from + (to - from) * weight / 255;
}
inline QRgb MixColorsRoundedBack(QRgb from, QRgb to, int weight) {
    const auto mix = [weight](int a, int b) { return MixLevelsRoundedBack(a, b, weight); };
    return qRgba(mix(qRed(from), qRed(to)), mix(qGreen(from), qGreen(to)), mix(qBlue(from), qBlue(to)),
                 qAlpha(from));
}

// Rounded down as in MixColors, by any `part` of `whole` (at most 25500): a larger part overshoots, a
// negative one leads away.
inline int MixLevelsByPart(int from, int to, int part, int whole = 255) {
    return ClampToByte(
        static_cast<int>(static_cast<float>(from * whole + (to - from) * part) / static_cast<float>(whole)));
}
inline QRgb MixColorsByPart(QRgb from, QRgb to, int part, int whole = 255) {
    return MapChannels(from, to, [=](int c, int t) { return MixLevelsByPart(c, t, part, whole); });
}

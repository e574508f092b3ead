#pragma once

#include <QRgb>

// `from` moved towards `to` by `weight` (0 … 255) of 255 parts; its alpha stays. Each channel is rounded
// down, after `bias`/255 is added.
inline QRgb MixColors(QRgb from, QRgb to, int weight, int bias = 0) {
    // Two channels go through one multiplication.
    const auto mix = [=](QRgb a, QRgb b) {
        constexpr QRgb kPair = 0x00ff00ff, kOnes = 0x00010001;
        const QRgb sum = (a & kPair) * (255 - weight) + (b & kPair) * weight + bias * kOnes;
        return (sum + kOnes + (sum >> 8 & kPair)) >> 8 & kPair;
    };
    return ((mix(from, to) | mix(from >> 8, to >> 8) << 8) & RGB_MASK) | (from & ~RGB_MASK);
}

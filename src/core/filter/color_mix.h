#pragma once

#include "core/picture/mix_colors.h"
#include "core/picture/pixel_pass.h"

// The filters' own way to mix. It differs from MixColors by a level, and each effect has its look from the
// one that it takes.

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

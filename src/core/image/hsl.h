/*
 * Converts colours between RGB and HSL in floating point: a caller takes a pixel apart with
 * RgbToHsl, changes the parts and rebuilds it with HslToRgb. The alpha does not travel in
 * HslColor, so it has to be handed to HslToRgb separately or becomes 255.
 */
#pragma once

#include <algorithm>
#include <array>

#include "core/image/picture.h"

// A colour as hue, lightness and saturation, each 0 … 1. Whoever changes the saturation may leave it above 1;
// the way back limits each channel.
struct HslColor {
    double hue = 0;
    double lightness = 0;
    double saturation = 0;
};

inline HslColor RgbToHsl(QRgb color) {
    static constexpr auto kShare = [] {
        std::array<double, 256> share{};
        for (int i = 0; i < 256; ++i) share[i] = i / 255.0;
        return share;
    }();
    const double r = kShare[qRed(color)], g = kShare[qGreen(color)], b = kShare[qBlue(color)];
    const double max = std::max({r, g, b}), min = std::min({r, g, b});
    const double lightness = (max + min) / 2;
    const double delta = max - min;
    // Greys leave here, since the divisions by delta below would be by zero.
    if (delta == 0) return {0, lightness, 0};
    const double saturation = lightness < 0.5 ? delta / (max + min) : delta / (2.0 - max - min);
    // Counts sixths of the wheel from red. (255, 0, 51) gives -0.2, which wraps round to a hue of
    // about 0.967.
    const double sector = r == max ? (g - b) / delta : g == max ? (b - r) / delta + 2 : (r - g) / delta + 4;
    return {sector < 0 ? sector / 6 + 1 : sector / 6, lightness, saturation};
}

// Truncates, so that a colour may come back one level darker.
inline QRgb HslToRgb(const HslColor& hsl, int alpha = 255) {
    const double l = hsl.lightness, s = hsl.saturation;
    if (s == 0) {
        const int gray = ClampToByte(l * 255);
        return qRgba(gray, gray, gray, alpha);
    }
    const double q = l <= 0.5 ? l * (1 + s) : l + s - l * s;
    const double p = 2 * l - q;
    // Corrects t by one turn at most, so the hue has to be within 0 … 1.
    const auto channel = [=](double t) {
        if (t < 0) t += 1;
        if (t > 1) t -= 1;
        const double v = 6 * t < 1   ? p + (q - p) * 6 * t
                         : 2 * t < 1 ? q
                         : 3 * t < 2 ? p + (q - p) * (2.0 / 3 - t) * 6
                                     : p;
        return ClampToByte(v * 255);
    };
    return qRgba(channel(hsl.hue + 1.0 / 3), channel(hsl.hue), channel(hsl.hue - 1.0 / 3), alpha);
}

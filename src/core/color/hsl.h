#pragma once

#include "core/base/wide.h"
#include "core/picture/picture.h"

// A colour as hue, lightness and saturation, each 0 … 1. Whoever changes the saturation may leave it above 1;
// the way back limits each channel.
struct HslColor {
    double hue = 0;
    double lightness = 0;
    double saturation = 0;
};

// Both ways choose between results instead of branching, so that loops can take several pixels at a time.

VEMO_INLINE HslColor RgbToHsl(QRgb color) {
    const double r = qRed(color) / 255.0, g = qGreen(color) / 255.0, b = qBlue(color) / 255.0;
    const double max = r > g ? (r > b ? r : b) : (g > b ? g : b);
    const double min = r < g ? (r < b ? r : b) : (g < b ? g : b);
    const double lightness = (max + min) / 2, delta = max - min;
    const double range = lightness < 0.5 ? max + min : 2.0 - max - min;
    const double difference = r == max ? g - b : g == max ? b - r : r - g;
    const double third = r == max ? 0 : g == max ? 2 : 4;
    const double sector = difference / (delta == 0 ? 1 : delta) + third;
    return {sector < 0 ? sector / 6 + 1 : sector / 6, lightness, delta == 0 ? 0 : delta / range};
}

// One channel of a colour: `t` is its distance from the hue.
VEMO_INLINE int HslChannel(double t, double p, double q) {
    t = t < 0 ? t + 1 : t;
    t = t > 1 ? t - 1 : t;
    const double rising = p + (q - p) * 6 * t, falling = p + (q - p) * (2.0 / 3 - t) * 6;
    return ClampToByte((6 * t < 1 ? rising : 2 * t < 1 ? q : 3 * t < 2 ? falling : p) * 255);
}

// Truncates, so that a colour may come back one level darker.
VEMO_INLINE QRgb HslToRgb(const HslColor& hsl, int alpha = 255) {
    const double l = hsl.lightness, s = hsl.saturation;
    const int gray = ClampToByte(l * 255);
    const double q = l <= 0.5 ? l * (1 + s) : l + s - l * s, p = 2 * l - q;
    const int r = HslChannel(hsl.hue + 1.0 / 3, p, q), g = HslChannel(hsl.hue, p, q),
              b = HslChannel(hsl.hue - 1.0 / 3, p, q);
    return s == 0 ? qRgba(gray, gray, gray, alpha) : qRgba(r, g, b, alpha);
}

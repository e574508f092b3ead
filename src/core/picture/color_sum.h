#pragma once

#include "core/base/wide.h"
#include "core/picture/picture.h"

// Adds up pixels by weight, for whoever moves a picture by parts of a pixel. Each colour counts as much as it
// is visible: transparent pixels lend none to their neighbours.
struct ColorSum {
    float blue = 0;
    float green = 0;
    float red = 0;
    float alpha = 0;

    VEMO_INLINE void Add(QRgb color, float weight) {
        const float visible = weight * (static_cast<float>(qAlpha(color)) * (1 / 255.0f));
        blue += visible * static_cast<float>(qBlue(color));
        green += visible * static_cast<float>(qGreen(color));
        red += visible * static_cast<float>(qRed(color));
        alpha += visible;
    }
    VEMO_INLINE void Add(const ColorSum& other, float weight) {
        blue += weight * other.blue;
        green += weight * other.green;
        red += weight * other.red;
        alpha += weight * other.alpha;
    }

    // The rounded mean; `total` is the sum of all weights.
    VEMO_INLINE QRgb Mean(float total) const {
        const int a = ClampToByte(255.0 * alpha / total + 0.5);
        if (a == 0) return 0;
        const double whole = alpha;
        return qRgba(ClampToByte(red / whole + 0.5), ClampToByte(green / whole + 0.5),
                     ClampToByte(blue / whole + 0.5), a);
    }
};

// How much a pixel counts at a distance (in pixels) from the place that is looked at: smooth, and as sharp as
// the picture was.
VEMO_INLINE float CatmullRomWeight(float distance) {
    const float d = distance < 0 ? -distance : distance;
    return d < 1 ? 1 + d * d * (1.5f * d - 2.5f) : d < 2 ? 2 + d * (-4 + d * (2.5f - 0.5f * d)) : 0;
}

#pragma once

#include "core/base/wide.h"
#include "core/picture/picture.h"

// Luminance and two colour differences, 0 … 255 each, in the places of red, green and blue; the alpha is 0.
// Not lossless: white comes back as 254, 251, 254. The single-precision values of the weights are part of the
// formulas, the arithmetic is double.

VEMO_INLINE QRgb RgbToYcc(QRgb color) {
    constexpr double kRed = 0.293f, kGreen = 0.593f, kBlue = 0.11f, kToCb = 0.571f, kToCr = 0.72f;
    const int r = qRed(color), g = qGreen(color), b = qBlue(color);
    const int y = static_cast<int>(kRed * r + kGreen * g + kBlue * b);
    const int cb = ClampToByte(kToCb * (b - y) + 128);
    const int cr = ClampToByte(kToCr * (r - y) + 128);
    return QRgb(y) << 16 | QRgb(cb) << 8 | QRgb(cr);
}

VEMO_INLINE QRgb YccToRgb(QRgb ycc) {
    constexpr double kCrToRed = 1.403f, kCbToGreen = 0.344f, kCrToGreen = 0.714f, kCbToBlue = 1.77f;
    const int y = qRed(ycc), cb = qGreen(ycc) - 128, cr = qBlue(ycc) - 128;
    const int r = ClampToByte(y + kCrToRed * cr);
    const int g = ClampToByte(y - kCbToGreen * cb - kCrToGreen * cr);
    const int b = ClampToByte(y + kCbToBlue * cb);
    return QRgb(r) << 16 | QRgb(g) << 8 | QRgb(b);
}

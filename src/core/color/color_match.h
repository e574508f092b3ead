#pragma once

#include <QRgb>
#include <algorithm>
#include <cstdlib>

// How far apart two colours are: the largest difference of their channels. Alpha does not count.
inline int ColorStep(QRgb a, QRgb b) {
    return std::max(
        {std::abs(qRed(a) - qRed(b)), std::abs(qGreen(a) - qGreen(b)), std::abs(qBlue(a) - qBlue(b))});
}

inline bool IsColorSimilar(QRgb a, QRgb b, int tolerance) {
    return ColorStep(a, b) <= tolerance;
}

// The same for the pixels of a layer: an empty place is like no colour at any tolerance, only like another
// empty place.
inline int PixelStep(QRgb a, QRgb b) {
    const bool emptyA = qAlpha(a) == 0, emptyB = qAlpha(b) == 0;
    return emptyA != emptyB ? 256 : emptyA ? 0 : ColorStep(a, b);
}

inline bool IsPixelSimilar(QRgb a, QRgb b, int tolerance) {
    return PixelStep(a, b) <= tolerance;
}

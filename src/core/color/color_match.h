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

#pragma once

#include <algorithm>
#include <cmath>

#include "core/picture/color_sum.h"

// What lies beyond the edges of a picture, for whoever reads between its pixels.
enum class Beyond {
    Nothing,  // the picture fades out
    Itself    // its edge goes on
};

// The colour at a place between the pixels: 0, 0 is the corner of the first one.
template <Beyond beyond>
VEMO_INLINE QRgb ColorBetween(const ConstRows& from, double x, double y) {
    if (beyond == Beyond::Itself) {
        x = std::clamp(x, 0.5, from.Width() - 0.5);
        y = std::clamp(y, 0.5, from.Height() - 0.5);
    }
    const double left = std::floor(x - 0.5), top = std::floor(y - 0.5);
    if (left < -2 || top < -2 || left > from.Width() || top > from.Height()) return 0;
    const int column = static_cast<int>(left), row = static_cast<int>(top);
    const float dx = static_cast<float>(x - 0.5 - left), dy = static_cast<float>(y - 0.5 - top);
    float across[4], down[4];
    for (int i = 0; i < 4; ++i) across[i] = CatmullRomWeight(static_cast<float>(i - 1) - dx);
    for (int j = 0; j < 4; ++j) down[j] = CatmullRomWeight(static_cast<float>(j - 1) - dy);
    // No pixel lies beyond the edges, so nothing is added there.
    const int first = std::max(0, 1 - column), end = std::min(4, from.Width() - column + 1);
    const int upper = std::max(0, 1 - row), lower = std::min(4, from.Height() - row + 1);
    ColorSum sum;
    for (int j = upper; j < lower; ++j) {
        const QRgb* colors = from[row + j - 1];
        for (int i = first; i < end; ++i) sum.Add(colors[column + i - 1], across[i] * down[j]);
    }
    if (beyond == Beyond::Nothing) return sum.Mean(1);
    float inRow = 0, inColumn = 0;
    for (int i = first; i < end; ++i) inRow += across[i];
    for (int j = upper; j < lower; ++j) inColumn += down[j];
    return sum.Mean(inRow * inColumn);
}

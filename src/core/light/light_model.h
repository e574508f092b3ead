#pragma once

#include <algorithm>
#include <array>

#include "core/base/random.h"
#include "core/picture/mix_colors.h"
#include "core/picture/picture.h"

// What all kinds of light have in common.

// Every number of a light lies in this range; the upper end stands for the whole of something.
constexpr int kLeastSetting = 4;
constexpr int kFullSetting = 200;

// The part of `whole` that a setting stands for.
inline int Share(int whole, int setting) {
    return static_cast<int>(qint64(whole) * setting / kFullSetting);
}

// What the user has set for one kind of light. Its row of the table of kinds says what the numbers mean.
struct LightComponentSettings {
    std::array<int, 9> rows{};
    std::array<bool, 2> flags{};
    std::array<QRgb, 2> colors{};

    // The first N numbers, for a renderer to give them their names.
    template <int N>
    std::array<int, N> Numbers() const {
        std::array<int, N> first;
        std::copy_n(rows.begin(), N, first.begin());
        return first;
    }
    // Whether the light has the proportions of the picture, and not those of a circle.
    bool Stretched() const { return flags[0]; }
    QRgb Color() const { return colors[0]; }
};

// Where a renderer draws. In this room rows count from the bottom.
struct LightCanvas {
    Rows rows;
    QPoint centre;
    Random random;

    int Width() const { return rows.Width(); }
    int Height() const { return rows.Height(); }
    QPoint Middle() const { return {Width() / 2, Height() / 2}; }
};

// The light that falls on one pixel. At strength 255 the pixel takes its colour; a greater strength drives it
// beyond that colour, a negative one away from it.
struct Light {
    QRgb color = 0;
    int strength = 0;
};

// The alpha stays.
inline QRgb Lit(QRgb pixel, Light light) {
    return MixColorsByPart(pixel, light.color, light.strength);
}

// Strong light tends towards white.
inline QRgb Brightened(QRgb color, int strength) {
    return Lit(color, {qRgb(255, 255, 255), strength});
}

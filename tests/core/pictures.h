/*
 * Turns short lists of pixel values into pictures and back, row by row from the top left, so that
 * tests can state an input and check a result as plain vectors.
 */
#pragma once

#include <vector>

#include "core/picture/picture.h"

// Small pictures for tests.

inline QImage PictureOf(const std::vector<QRgb>& pixels, int height = 1) {
    // The list must hold whole rows: 6 pixels at height 2 make a width of 3, and `height` must not
    // be 0.
    const int width = static_cast<int>(pixels.size()) / height;
    QImage picture = NewPicture(width, height);
    for (int i = 0; i < width * height; ++i) picture.setPixel(i % width, i / width, pixels[i]);
    return picture;
}

inline std::vector<QRgb> PixelsOf(const QImage& picture) {
    std::vector<QRgb> pixels;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) pixels.push_back(ReadRows(picture)[y][x]);
    return pixels;
}

inline QImage GraysOf(const std::vector<int>& grays, int height = 1) {
    std::vector<QRgb> pixels;
    for (const int g : grays) pixels.push_back(qRgb(g, g, g));
    return PictureOf(pixels, height);
}

// The greens, which stand for the greys of a picture of greys.
inline std::vector<int> GreensOf(const QImage& picture) {
    std::vector<int> greens;
    for (const QRgb c : PixelsOf(picture)) greens.push_back(qGreen(c));
    return greens;
}

// Every value once, as grey.
inline QImage GrayRamp(int height = 1) {
    std::vector<int> grays;
    // At height 2 the 512 values make two equal rows, each from 0 to 255.
    for (int i = 0; i < 256 * height; ++i) grays.push_back(i % 256);
    return GraysOf(grays, height);
}

#pragma once

#include <QImage>
#include <QRect>

struct TrimOptions {
    enum Background { Transparent, TopLeftColor, BottomRightColor };

    Background background = TopLeftColor;
    bool top = true, bottom = true, left = true, right = true;  // the sides that are cut
};

// What is left of a picture without its margins of background; empty when all of it is background. Colours
// must be exactly equal; transparent pixels are all alike.
QRect TrimmedRect(const QImage& picture, const TrimOptions& options);

#pragma once

#include <QImage>

#include "core/blend/modes.h"

// What happens to the pixels where colours meet. As it stands here, nothing.
struct OutlineRetouch {
    Blend mode = Blend::Normal;  // the pixel is blended with itself
    int strength = 255;          // of that, 0 … 255
    int hue = 0;                 // degrees added
    int saturation = 0;          // added, on 0 … 255
    int value = 0;
    bool invert = false;
};

// Recolours the edges that remain when the picture is smoothed: pixels that differ from their left or right
// neighbour there. A pixel that differs from both is recoloured twice.
void RetouchOutline(QImage& picture, const OutlineRetouch& retouch);

// Clears a square of `radius` around every visible pixel that touches a transparent one or the picture's
// edge.
void DefringeImage(QImage& picture, int radius);

#pragma once

#include "core/style/contour.h"
#include "core/style/surroundings.h"

struct Shadow {
    bool on = false;
    int mode = 0;  // row of ModeList::Pixel, here and in the other effects
    QRgb color = kStyleRed;
    int opacity = 120;  // 0 … 255
    int angle = 45;     // as on the dial: 0 up, 90 to the right
    int distance = 2;
    int decay = 50;  // per cent of each ray over which the shadow gathers strength
    int size = 2;    // outside: pixels that it spreads; inside: per cent of the outline that it begins at
    int noise = 0;
    Contour contour;
};

// Lays a grown and moved copy of the selection behind it.
void RenderDropShadow(QImage& picture, const Surroundings& around, const CObjSelect& selection,
                      const Shadow& shadow, const Random& random);
// Shades the inside, from a scaled and moved copy of the outline to the outline itself.
void RenderInnerShadow(QImage& picture, const CObjSelect& selection, const Shadow& shadow,
                       const Random& random);

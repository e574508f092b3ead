#pragma once

#include "core/base/gradient.h"
#include "core/style/contour.h"
#include "core/style/surroundings.h"

struct Glow {
    bool on = false;
    int mode = 0;
    int opacity = 128;  // 0 … 255
    int noise = 0;
    QRgb color = kStyleRed;
    bool useGradient = false;  // in place of the colour: along each ray, from the edge inwards
    CGradient gradient;
    int decay = 50;  // per cent of `range` per cent of each ray: the length of the ramp
    int range = 50;
    int size = 10;        // of the outer glow's ring
    int jitter = 0;       // noise in each channel of the result, where it glows
    bool centred = true;  // strongest towards the middle, else at the edge
    Contour contour;
};

void RenderInnerGlow(QImage& picture, const CObjSelect& selection, const Glow& glow, const Random& random);
void RenderOuterGlow(QImage& picture, const Surroundings& around, const CObjSelect& selection,
                     const Glow& glow, const Random& random);

#pragma once

#include "core/base/gradient.h"
#include "core/style/style_paint.h"

struct GradientOverlay {
    // The box runs from the centre to its sides; the two others from a circle through its corners inwards.
    enum Shape { Box, Circle, Flower };

    bool on = false;
    int mode = 0;  // row of ModeList::WithDissolve
    CGradient gradient;
    int shape = Circle;
    bool reverse = false;
    QRgb baseColor = qRgb(0, 0, 0);
    int baseOpacity = 50;       // per cent of the base colour in every colour
    bool baseColorSet = false;  // one that the user chose is mixed in twice
    int opacity = 50;           // per cent
    int centreX = 50;           // per cent of the selection's box, from the left and from the top
    int centreY = 50;
};

void RenderGradientOverlay(QImage& picture, const CObjSelect& selection, const GradientOverlay& overlay,
                           const Random& random);

#pragma once

#include <QPointF>

#include "core/style/contour.h"
#include "core/style/surroundings.h"

struct Bevel {
    // The slope is half the size wide: outside the edge, inside it, or (the last two alike) on both sides.
    enum Style { Outer, Inner, Emboss, PillowEmboss };
    enum Technique { Smooth, ChiselHard, ChiselSoft };  // the last two are alike

    bool on = false;
    int style = Inner;
    int technique = Smooth;
    int size = 5;
    int opacity = 255;
    QRgb baseColor = kStyleRed;
    QRgb highlightColor = qRgb(255, 255, 255);
    QRgb shadowColor = qRgb(0, 0, 0);
    QPointF light{0.75, 0.25};  // its mark on a dial, from the top left corner
    // The light and the dark parts are blended with the picture, by these opacities, unless the mode is 0.
    int highlightMode = 0;
    int highlightOpacity = 128;
    int shadowMode = 0;
    int shadowOpacity = 128;
    int centreLight = 20;
    bool antiAlias = false;
    bool textured = false;
    int textureScale = 100;
    int textureDepth = -200;  // 0 shows the texture fully, ±255 not at all
    Contour contour;
};

// Whether a selection is large enough for a bevel to be seen.
bool HasRoomForBevel(const CMaskBitmap& selection);

// Fills the selection with a lit face, and a slope along its edge. `texture` may be null.
void RenderBevelEmboss(QImage& picture, const Surroundings& around, const CObjSelect& selection,
                       const Bevel& bevel, const QImage& texture);

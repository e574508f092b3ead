#pragma once

#include "core/style/style_paint.h"

// Overlays colour what is inside the selection; its alpha stays. Their opacities are per cent.

struct ColorOverlay {
    bool on = false;
    int mode = 0;
    QRgb color = kStyleRed;
    int opacity = 50;
};

struct PatternOverlay {
    bool on = false;
    int mode = 0;
    int opacity = 50;
    int scale = 100;  // these three as for PatternTiles
    int offsetX = 0;
    int offsetY = 0;
};

void RenderColorOverlay(QImage& picture, const CObjSelect& selection, const ColorOverlay& overlay);
void RenderPatternOverlay(QImage& picture, const CObjSelect& selection, const PatternOverlay& overlay,
                          const QImage& pattern);

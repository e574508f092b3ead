#pragma once

#include <QImage>

#include "core/select/obj_select.h"

// What one click does to the region of like colour around a pixel, inside the selection. Both are false, and
// change nothing, when the pixel lies outside the picture or the region beside the selection.

struct BucketFill {
    QRgb color = 0;
    QImage pattern;       // tiled in place of the colour, unless it is null
    int textureMode = 0;  // what of the pattern is taken: a BrushSettings::Texture
    int mode = 0;         // row of ModeList::Pixel
    int opacity = 255;
};

bool FillRegion(QImage& picture, const CObjSelect& selection, QPoint seed, int tolerance,
                const BucketFill& fill);

// Lowers the alpha by an opacity of 0 … 255; the colours stay.
bool EraseRegion(QImage& picture, const CObjSelect& selection, QPoint seed, int tolerance, int opacity);

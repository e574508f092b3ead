#pragma once

#include <QImage>
#include <QPoint>

#include "core/select/mask_bitmap.h"

// Copying between the place where an area was outlined and the place where its outline was dropped.
struct Patch {
    CMaskBitmap shape;  // where it was dropped
    CMaskBitmap soft;   // the same, feathered
    QPoint outlined;    // the shape's origin where it was drawn
    // The outlined area is mended with what lies at the drop, pixel for pixel; else it is itself pasted
    // there, fading out towards its edge.
    bool mendsOutline = true;
    int strength = 255;  // how much the fading counts
    QImage pattern;      // a tip whose middle is tiled over the patch; may be null
};

// Places whose partner lies outside the picture stay as they are.
void ApplyPatch(QImage& picture, const Patch& patch);

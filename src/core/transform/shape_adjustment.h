#pragma once

#include <QImage>

#include "core/transform/mesh.h"

// All that the unified adjustment does to a shape: four radial effects, and then the mesh. As made, nothing
// changes.
struct ShapeAdjustment {
    int fisheye = 0;   // -100 … 100
    int swirl = 0;     // degrees
    int zoom = 0;      // per cent
    int rotation = 0;  // degrees
    Mesh mesh = {};
};

// The zoom reaches as far as it does on the thumbnail, whatever the size of the picture.
void ApplyRadialEffects(QImage& picture, const ShapeAdjustment& shape, int thumbnailHeight);

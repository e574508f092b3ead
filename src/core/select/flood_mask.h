#pragma once

#include <QImage>
#include <QPoint>

#include "core/select/mask_bitmap.h"

// The region around a pixel whose colour is like that pixel's: connected by its sides, every channel within
// the tolerance. The mask is just as large as the region. No mask when the pixel lies outside the picture.
// Empty places are a colour of their own, whatever unseen one they have kept.
// The magic wand, the paint bucket and the magic eraser all work on this.
CMaskBitmap BuildFloodMask(const QImage& picture, QPoint seed, int tolerance);

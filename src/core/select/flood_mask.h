#pragma once

#include <QImage>
#include <QPoint>

#include "core/select/mask_bitmap.h"

// An empty place keeps a colour that nobody sees. It counts by that colour, or as one of its own.
enum class EmptyPlaces { KeepTheirColor, AreAColor };

// The region around a pixel whose colour is like that pixel's: connected by its sides, every channel within
// the tolerance. The mask is just as large as the region. No mask when the pixel lies outside the picture.
// The magic wand, the paint bucket and the magic eraser all work on this.
CMaskBitmap BuildFloodMask(const QImage& picture, QPoint seed, int tolerance,
                           EmptyPlaces empty = EmptyPlaces::KeepTheirColor);

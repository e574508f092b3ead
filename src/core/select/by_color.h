#pragma once

#include <QImage>
#include <QRgb>

#include "core/select/obj_select.h"

// Selecting by colour over the whole layer.

// What a picked colour does to the pixels that are marked already.
enum class Sample { New, Add, Remove };

// Marks, with 255, the pixels of a picture whose channels all lie within the tolerance of a colour. `marks`
// becomes as large as the picture. False when there was no memory.
bool MarkColorRange(CMaskBitmap& marks, const QImage& picture, QRgb color, int tolerance, Sample how);

// Adds the regions of similar colour that the selection's edge runs through.
void SelectGrow(CObjSelect& selection, const QImage& layer);

// Adds every pixel of the layer close to the commonest hue and brightness of the selection. All pixels of its
// bounding rectangle count, and hues are compared as plain numbers: reds on the two sides of 0 are strangers.
void SelectSimilar(CObjSelect& selection, const QImage& layer);

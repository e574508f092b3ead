#pragma once

#include <QImage>
#include <QRgb>

#include "core/select/obj_select.h"

// Selecting by colour over the whole layer.

// What a picked colour does to the pixels that are marked already.
enum class Sample { New, Add, Remove };

// Marks, with 255, the pixels of a picture whose channels all lie within the tolerance of a colour; for an
// empty one, the empty places. `marks` becomes as large as the picture. False when there was no memory.
bool MarkColorRange(CMaskBitmap& marks, const QImage& picture, QRgb color, int tolerance, Sample how);

// Adds the regions of similar colour that the selection's edge runs through.
void SelectGrow(CObjSelect& selection, const QImage& layer);

// Adds every visible pixel of the layer close in hue, saturation and brightness to the commonest colour of
// the selected ones. Where only empty places are selected, it adds the empty places.
void SelectSimilar(CObjSelect& selection, const QImage& layer);

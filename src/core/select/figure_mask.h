#pragma once

#include <QImage>

#include "core/select/mask_bitmap.h"

// The figure of a template picture, cut out with a little room around it: the pixels that differ from the
// ground, whose colour is that of the bottom left corner. Without a figure the mask is not valid.
CMaskBitmap FigureMask(const QImage& picture);

#pragma once

#include <QImage>

#include "core/select/mask_bitmap.h"

// How another layer is merged into the current one.
struct LayerBlend {
    enum Channel { Rgb, Red, Green, Blue };

    int mode = 0;          // row of ModeList::Pixel
    int ratio = 255;       // of the mode's result against the added layer's own colour
    int transparency = 0;  // 255 leaves the current layer as it is
    int currentChannel = Rgb;
    int addedChannel = Rgb;
    int maskChannel = Rgb;

    QImage added;
    QPoint addedAt;  // its top left corner, in pixels of the current layer
    CMaskBitmap addedSelection;
    QImage mask;  // stretched over where both layers lie; dark lets through. Null for none.
};

// Changes the colours where both layers have something, inside the selections of both, as far as the added
// layer covers. The alpha stays.
void RenderLayerBlend(QImage& picture, const CMaskBitmap& selection, const LayerBlend& blend);

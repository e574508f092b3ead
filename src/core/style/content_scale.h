#pragma once

#include <QImage>

#include "core/select/obj_select.h"

// A larger or smaller copy of what is selected, with a soft edge, is pasted over its own middle. Whatever of
// the selection hangs over the picture is ignored. The copy shows on empty places, as paint does. All numbers
// are per cent.
struct ContentScale {
    int size = 50;      // how much smaller or larger
    int hardness = 50;  // 100 gives a hard edge
    int opacity = 100;
    int mode = 0;  // row of ModeList::Pixel
};

enum class Expansion {
    Whole,
    AroundSelection,  // the same, but what is selected stays
    Edge              // the colours along the grown outline are drawn inwards, up to the selection
};

void ApplyShrink(QImage& picture, const CMaskBitmap& selection, const ContentScale& scale);
void ApplyExpand(QImage& picture, const CMaskBitmap& selection, const ContentScale& scale,
                 Expansion expansion);

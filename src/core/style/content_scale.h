#pragma once

#include <QImage>

#include "core/select/obj_select.h"

// The contents of a selection are laid on the picture once more at another size, centred on themselves and
// with a soft edge. Only the part of the selection that lies on the picture counts. They show on empty
// places, as paint does. All numbers are per cent.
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

#pragma once

#include "core/blend/modes.h"
#include "core/picture/mix_colors.h"

// A colour as a row of the mode list lays it on a pixel; it keeps its alpha. `found` is the layer's pixel as
// the stroke found it, so that overlapping dabs do not blend it again and again. It counts as far as it is
// visible.
inline QRgb InMode(int mode, QRgb color, QRgb found) {
    return mode == 0 ? color : MixColors(color, BlendPixel(mode, color, found, 0), qAlpha(found));
}

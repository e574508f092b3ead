#pragma once

#include "core/blend/modes.h"
#include "core/brush/round_dab.h"

// A copied colour as a row of the mode list lays it on a place; it keeps its alpha. It meets the layer as the
// stroke found it, so that overlapping dabs do not blend it again and again, and as far as that is visible.
inline QRgb InMode(int mode, QRgb color, const StrokeTarget& target, const DabPlace& place) {
    if (mode == 0) return color;
    const QRgb under = PixelOf(target.before, place.at);
    return MixColors(color, BlendPixel(mode, color, under, 0), qAlpha(under));
}

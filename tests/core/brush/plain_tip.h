/*
 * Gives tests a plain tip built from default settings, with just the size chosen.
 */
#pragma once

#include "core/base/random.h"
#include "core/brush/brush_tip.h"

// A white disc.
inline QImage Tip(int size) {
    BrushSettings settings;
    settings.size = size;
    TipSources sources;
    Random random;
    return BuildBrushTip(settings, sources, random);
}

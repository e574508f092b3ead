#pragma once

#include "core/filter/filter.h"

// The light-source page: corrections of the light in per cent, each at rest at 100.
struct LightFilter {
    int GammaValue = 100;  // 1 … 200, the others 0 … 200
    int HighlightValue = 100;
    int ShadowValue = 100;
    int SaturationValue = 100;
    int ContrastValue = 100;
    int range = 0;  // of LightRanges
};

const FilterList<bool(QImage&)>& LightRanges();

// In the order of the members, each on what the one before has made.
void ApplyLightEffect(QImage& picture, const LightFilter& filter);

#pragma once

#include <QImage>

#include "core/adjust/levels.h"

// As made, nothing changes.
struct ExposureOptions {
    double exposure = 0;  // -20 … 20: presses the tones towards black or white
    double offset = 0;    // -0.5 … 0.5: the share of the range that is cut off at the dark or the light end
    double gamma = 0.5;   // half the factor of all channels

    // Black and white take the place of the offset at their end, the grey that of the gamma.
    PickedColors picked = {};
};

// Visible pixels only.
void ApplyExposure(QImage& picture, const ExposureOptions& options);

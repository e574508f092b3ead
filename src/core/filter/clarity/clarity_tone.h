#pragma once

#include "core/filter/clarity/clarity_filter.h"

// Widens each pixel's difference from one to its right or above it. The tone operations act on what has
// changed much (contours) and little (surfaces), and the opacities weigh the whole change.
void ApplySharpen(QImage& picture, const ClarityFilter& filter);

// The tone pass: one operation on the contours, then the other one on everything.
void ApplyContourAndSurface(QImage& picture, const ClarityFilter& filter);

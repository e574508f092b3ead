#pragma once

#include <QImage>

// Every pixel takes the colour whose grey is the commonest in a window of this size to its right and upwards.
// Sizes below 1 count as 1; the last column stays as it is.
void OilPaintImage(QImage& picture, int width, int height);

// The same, smoothed by a mean over `smooth` x `smooth` pixels around each one (below 2: not smoothed).
void OilPaintSmoothImage(QImage& picture, int width, int height, int smooth);

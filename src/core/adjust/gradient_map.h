#pragma once

#include <QImage>
#include <QLine>

#include "core/base/gradient.h"

// Pixels move towards colours of a gradient, as far as those are opaque. Their own alpha stays, and
// transparent ones stay as they are.

// What chooses the colour for a pixel: its grey, one of its channels, or its place along the longer side.
enum class GradientMapping { Grey, Red, Green, Blue, Across };

void MapImage(QImage& picture, const CGradient& gradient, GradientMapping mapping, bool reverse);

// Paints a band that reaches `radius` pixels to either side of the line.
void ApplyAlongLine(QImage& picture, const CGradient& gradient, const QLine& line, int radius);

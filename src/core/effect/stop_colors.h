#pragma once

#include <QRgb>
#include <vector>

// A colour at a position between 0 and 1.
struct ColorStop {
    double position = 0;
    QRgb color = 0;
};

// `count` colours (at most 65535, else none) along stops that ascend from 0 to 1: blended, or in `steps`
// bands of one colour each when `steps` is above 0.
std::vector<QRgb> BuildStopColourTable(int count, int steps, const std::vector<ColorStop>& stops);

// The colour at a position between two stops, alpha included.
QRgb InterpolateStopColour(const ColorStop& from, const ColorStop& to, float position);

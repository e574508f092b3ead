#pragma once

#include <QImage>
#include <vector>

// The colours whose channels all lie within `tolerance` of one colour.
struct ColorSample {
    QRgb color;
    int tolerance;
    bool takesAway = false;  // from what the samples before it have matched
};

// A colour turned by `hue` degrees, with its saturation and lightness in per cent.
QRgb ShiftColor(QRgb color, int hue, int saturation, int lightness);

// Gives the visible pixels that the samples match one colour; their alpha stays.
void ReplaceColor(QImage& picture, const std::vector<ColorSample>& samples, QRgb color);

// Makes those pixels white and all others black.
void BuildMask(QImage& picture, const std::vector<ColorSample>& samples);

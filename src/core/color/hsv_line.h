#pragma once

#include "core/picture/pixel_pass.h"

// Hue, saturation and value of up to kLine colours at once, each exactly as CColorTriple gives it.
struct HsvLine {
    HsvLine(const QRgb* colors, int count);

    int hue[kLine];
    int saturation[kLine];
    int value[kLine];
};

// For those who need no hue.
void SaturationsAndValues(const QRgb* colors, int* saturation, int* value, int count);

// The way back. Hues are 0 … 360, the others 0 … 255. The alpha of the colours is 0.
void HsvToColors(const int* hue, const int* saturation, const int* value, QRgb* colors, int count);

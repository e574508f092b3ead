#pragma once

#include <QImage>

#include "core/picture/pixel_pass.h"

// What a curve can run over besides red, green and blue.
enum class CurveChannel { Cmyk, Cyan, Magenta, Yellow, Black, Hsv, Hue, Saturation, Value };

// Runs the curve over one ink, one component, or all of them. Where the curve is straight, pixels stay
// exactly as they are.
void ApplyChannelTable(QImage& picture, const ByteTable& curve, CurveChannel channel);

// Scales the distance from middle grey by what the curve makes of the pixel's tone.
void ApplyGreyContrastTable(QImage& picture, const ByteTable& curve);

#pragma once

#include <QImage>

// Changes of the luminance that leave the colour. Only visible pixels are measured and changed. False: there
// were no tones to work with, and the picture is as it was.

// Stretches the tones to the full range; the darkest and the lightest hundredth of the pixels may be cut off.
bool AutoContrast(QImage& picture);

// Stretches the darkest tone to black and the lightest to white.
bool StretchLuminance(QImage& picture);

// Spreads the tones so that all are equally frequent.
bool Equalize(QImage& picture);

// Lightens by half of `amount` per cent (-100 … 100), and stretches the result, the further the larger the
// amount is. A reduced picture no longer has the tones that the stretch goes by: it is handed samples of the
// whole one, which are lightened along.
void AdjustBrightness(QImage& picture, int amount, QImage* samples = nullptr);

// One visible pixel of each luminance that there is in a part of a picture, and one of each colour, in 32
// steps a channel: a turned hue gives pixels of one luminance several.
QImage SampleColors(const QImage& picture, const QRect& part);

#pragma once

#include <QImage>

// Small changes of colour that need one value or none. Alpha always stays.

void Desaturate(QImage& picture);

// Visible pixels only.
void Invert(QImage& picture);

// Visible pixels become white when their grey is above `level`, else black.
void Threshold(QImage& picture, int level);

// Cuts each channel down to steps of 255 / levels; the lightest tones may end below 255.
void Posterize(QImage& picture, int levels);

// Duotone: greys that lean towards the colour where they are light.
void Colorize(QImage& picture, QRgb color);

// Moves visible pixels towards the colour, by `amount` of 255 parts.
void TintImage(QImage& picture, QRgb color, int amount);

#pragma once

#include <QImage>

// Repeats a texture over the picture as light and shade: pixels get lighter where the texture is lighter than
// its mean and darker where it is darker, and keep their colour and alpha. Scale and strength are in percent.
void ApplySkinTexture(QImage& picture, const QImage& texture, int scale, int strength);

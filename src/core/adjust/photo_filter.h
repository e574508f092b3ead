#pragma once

#include <QImage>

// As behind coloured glass: colours become a little stronger and move towards `color`, half the way at a
// density of 100. With `preserveLight` dark pixels move less.
void ApplyPhotoFilter(QImage& picture, QRgb color, int density, bool preserveLight);

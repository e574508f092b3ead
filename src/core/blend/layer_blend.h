#pragma once

#include <QImage>

class Random;

// Lays a whole picture on another by a row of the 31-row list, at an opacity in per cent. The label of the
// row decides what happens; "正常" and separators change nothing. Both may be the same picture.
void BlendLayerByModeNumber(int row, QImage& upper, QImage& lower, double opacity, Random& random);

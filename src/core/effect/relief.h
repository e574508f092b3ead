#pragma once

#include <QImage>

// Grey reliefs of the differences to the right-hand neighbour and to the one above. The last column and the
// top row have no such neighbours and stay as they are; the alpha is kept everywhere.

// The mean of both differences, 128 on an even surface.
void EmbossImage(QImage& picture, int strength);

// The stronger of the two: the edges stand out, or are cut in.
void EdgeReliefImage(QImage& picture, int strength, bool cutIn = false);

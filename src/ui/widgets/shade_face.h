#pragma once

#include <QImage>

class Random;

// The shading of a button's face: a picture of 8-bit indices, 0 the darkest, 255 the lightest. Patterns 1 to
// 8 are diagonal, vertical and horizontal light, three bumps, a rounded bar and strokes; any other is plain
// noise. `grain` (0 … 127) roughens it.
QImage ShadeFace(int pattern, const QSize& size, int grain, Random& random);

#pragma once

#include <QImage>

class Random;

// Effects that take each pixel, or a splash of colour, from a place near by that chance picks.

// Every pixel takes one out of the `size` x `size` pixels around it. Sizes below 3 change nothing.
void DiffuseImage(QImage& picture, int size, Random& random);

// Every pixel takes one from up to `width` - 1 pixels to its right and `height` - 1 above it.
void JitterImage(QImage& picture, int width, int height, Random& random);

// Soft discs of the picture's own colours, each laid a little to the right of and above the place that its
// colour comes from. Their radius is the smaller of the two sizes; sizes below 2 change nothing.
void SprayImage(QImage& picture, int width, int height, Random& random);

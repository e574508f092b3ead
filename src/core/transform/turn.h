#pragma once

#include <QImage>
#include <QPointF>

// Left and right, or top and bottom, change places.
void FlipHorizontal(QImage& picture);
void FlipVertical(QImage& picture);

// Turns a picture against the clock, by any number of degrees, into one that is just large enough for it.
// What it does not cover is transparent. Whole quarters lose nothing. Null when the result would be beyond
// the limit for pictures, or without memory.
QImage RotatePicture(const QImage& picture, double degrees);

// The same about the point `axis`, with a move by `shift` behind it, within the size that the picture has.
// What leaves it is cut off.
QImage RotateInPlace(const QImage& picture, double degrees, QPointF axis, QPointF shift = {});

#pragma once

#include <QImage>
#include <QPoint>

#include "core/transform/mesh.h"

// A picture that was bent, just large enough for what it shows, and where its top left corner lies in the
// picture that it was made from.
struct Warped {
    QImage picture;
    QPoint place;
};

// Each quarter of the picture goes into its cell; what no cell covers is transparent. The picture is null
// beyond the limit for pictures, or without memory.
Warped MeshWarp(const QImage& picture, const Mesh& mesh);

// The `place` that a picture of this size gets, without bending it.
QPoint WarpedPlace(const QSize& size, const Mesh& mesh);

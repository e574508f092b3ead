#pragma once

#include <QImage>
#include <QPoint>

// Puts a piece that was turned or bent back on a picture that must keep its size, the piece's top left corner
// at `place`. What it does not cover stays. A null piece, which stands for no memory, leaves a null picture.

// Every pixel of the piece takes the place of the old one.
void LayBackWhole(QImage& picture, const QImage& piece, QPoint place);

// The empty corners of the piece wipe nothing, and its soft edges cut no seam.
void LayBackVisible(QImage& picture, const QImage& piece, QPoint place);

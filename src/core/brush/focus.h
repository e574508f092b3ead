#pragma once

#include <QRgba64>
#include <vector>

#include "core/brush/round_dab.h"

// Dabs that blur, sharpen and smudge. The strength is 1 … 100, the mode a row of ModeList::Pixel; every
// alpha stays.

// Towards the mean of a box that grows with the strength. Places that the dab has changed count as changed.
QRect RenderBlur(const StrokeTarget& target, const Stencil& stencil, QPoint center, int strength, int mode);

// Away from the neighbour to the right.
QRect RenderSharpen(const StrokeTarget& target, const Stencil& stencil, QPoint center, int strength,
                    int mode);

// What a smudge carries along: a colour for each pixel of the tip, finer than a picture's.
using SmudgeColors = std::vector<QRgba64>;
// When it begins here.
SmudgeColors PickUpSmudge(const QImage& picture, const Stencil& stencil, QPoint center);

// Mixes the carried colours into the layer, and carries the result on.
QRect RenderSmudge(const StrokeTarget& target, const Stencil& stencil, QPoint center, SmudgeColors& carried,
                   int strength, int mode);

#pragma once

#include <QImage>
#include <QPoint>

#include "core/select/obj_select.h"

// Selecting with a brush that reaches for the edges of what it is drawn over. Everything but Subtract adds: a
// tool that begins a new selection clears the old one at the press.

// One dab: a disc whose outline snaps to the strongest colour step around the centre. Nothing happens outside
// the layer.
void SelectBrushDab(CObjSelect& selection, const QImage& layer, QPoint centre, int radius, Combine mode);

// The way from one position of the mouse to the next: discs along it, a dab at its end, and from there the
// region that grows outward as long as the colour stays like the one under the mouse.
void SelectBrushStroke(CObjSelect& selection, const QImage& layer, QPoint from, QPoint to, Combine mode);

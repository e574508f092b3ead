#pragma once

#include <QPoint>
#include <QRect>
#include <vector>

#include "core/select/mask_bitmap.h"

// Masks of simple shapes, filled with 255 row by row. A pixel belongs to a shape when its centre does.
// `bounds` limits the mask that is made: a shape may reach far beyond the layer that it is meant for.

CMaskBitmap RectMask(const QRect& rect, const QRect& bounds);

// The ellipse inscribed in the rectangle.
CMaskBitmap EllipseMask(const QRect& rect, const QRect& bounds);

// A closed polygon through grid points (pixel corners): (0,0) (2,0) (2,2) (0,2) holds four pixels.
CMaskBitmap PolygonMask(const std::vector<QPoint>& points, const QRect& bounds,
                        Qt::FillRule rule = Qt::WindingFill);

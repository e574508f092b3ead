#pragma once

#include <QPointF>
#include <array>
#include <vector>

#include "core/select/mask_bitmap.h"

// A frame of three rows and three columns through nine points, given column by column: joined by straight
// lines or by curves.
std::vector<std::vector<QPointF>> FrameLinesThrough(const std::array<QPoint, 9>& points, bool curved);

// A mask drawn into such a frame, quarter by quarter; nothing beyond `bounds`.
CMaskBitmap DistortMask(const CMaskBitmap& mask, const std::array<QPoint, 9>& points, bool curved,
                        const QRect& bounds);

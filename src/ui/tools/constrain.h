#pragma once

#include <QRect>
#include <algorithm>
#include <cstdlib>

// Drags over the canvas, and what Shift does to them.

// The pixels from the one that was pressed up to, without, the one that was reached.
inline QRect DraggedRect(QPoint from, QPoint to) {
    return QRect(from, QSize(to.x() - from.x(), to.y() - from.y())).normalized();
}

// The corner of the square that reaches as far as the mouse.
inline QPoint ToSquare(QPoint from, QPoint to) {
    const QPoint way = to - from;
    const int side = std::max(std::abs(way.x()), std::abs(way.y()));
    return from + QPoint(way.x() < 0 ? -side : side, way.y() < 0 ? -side : side);
}

// The end of the horizontal, vertical or diagonal line that comes closest to the mouse.
inline QPoint ToStraightLine(QPoint from, QPoint to) {
    const double x = std::abs(to.x() - from.x()), y = std::abs(to.y() - from.y());
    constexpr double kHalfway = 0.4142;  // the slope at 22.5 degrees
    if (y < x * kHalfway) return QPoint(to.x(), from.y());
    if (x < y * kHalfway) return QPoint(from.x(), to.y());
    return ToSquare(from, to);
}

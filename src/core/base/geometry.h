#pragma once

#include <QPoint>
#include <QPointF>
#include <QPolygonF>
#include <QTransform>
#include <cmath>

// The house's one angle and one family of distances. Points are canvas points, y counted downwards.

// Degrees from 0 to below 360 of a vector with y pointing up: 0 to the right, 90 up. 0 for no vector at all.
inline double VectorAngle(double dx, double dy) {
    if (dx == 0 && dy == 0) return 0;
    if (dx == 0) return dy < 0 ? 270 : 90;
    if (dy == 0) return dx < 0 ? 180 : 0;
    // A hair more than 180 / π: callers truncate, and 45 degrees must not become 44.
    double angle = std::atan(dy / dx) * 57.295780490442965;
    if (dx < 0) angle += dy > 0 ? 180 : -180;
    return angle < 0 ? angle + 360 : angle;
}

// The direction in which `a` lies from `b`, as it looks on the screen.
inline double GetAngle(QPointF a, QPointF b) {
    return VectorAngle(a.x() - b.x(), b.y() - a.y());
}

inline double PointDistanceExact(QPointF a, QPointF b) {
    const double dx = a.x() - b.x(), dy = a.y() - b.y();
    return std::sqrt(dx * dx + dy * dy);
}
// Truncated to whole pixels.
inline int GetDistance(QPointF a, QPointF b) {
    return static_cast<int>(PointDistanceExact(a, b));
}
// Rounded to whole pixels.
inline int PointDistance(QPointF a, QPointF b) {
    return static_cast<int>(PointDistanceExact(a, b) + 0.5);
}

// The point at a distance from `origin` in a direction of the screen (degrees, counter-clockwise).
inline QPoint PolarToPoint(QPoint origin, double angle, double distance) {
    // A hundredth of a per cent below 180/π. With the truncation it decides the pixel that lights, shadows
    // and rows of dabs land on, so the true value would shift them.
    constexpr double kDegrees = 57.28922656997942653;
    return QPoint(origin.x() + static_cast<int>(std::cos(angle / kDegrees) * distance),
                  origin.y() - static_cast<int>(std::sin(angle / kDegrees) * distance));
}

// The corners of a polygon with equal sides around the origin, clockwise; `corner` is the last of them.
inline QPolygonF RegularPolygon(QPointF corner, int sides) {
    QPolygonF corners;
    for (int i = 1; i <= sides; ++i) corners << QTransform().rotate(360.0 * i / sides).map(corner);
    return corners;
}

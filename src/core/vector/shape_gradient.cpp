/*
 * Works out, row by row, which colour index each pixel of a gradient fill gets. The constructor
 * measures the outline from the gradient's centre: its box, its reach along the linear direction
 * and, for the polygon kind alone, its distance along a fixed set of rays. Indices then turns each
 * pixel's offset from that centre into a share of the colours and scales it to 255.
 */
#include "core/vector/shape_gradient.h"

#include <QtMath>
#include <algorithm>

#include "core/base/geometry.h"
#include "core/picture/picture.h"

namespace {

constexpr int kRaysInQuarter = 2048, kRays = 4 * kRaysInQuarter;
constexpr double kTiny = 1e-6;

// Directions are numbered by where they meet the square |x| + |y| = 1, which needs no arc tangent.
double RayNumber(double dx, double dy) {
    const double across = dx / (std::abs(dx) + std::abs(dy) + kTiny);
    return (dy >= 0 ? 1 - across : 3 + across) * kRaysInQuarter;
}

// Goes through the middle of the ray, and its length is not 1, which MeasureRays makes up for.
QPointF RayDirection(int ray) {
    const double quarters = (ray + 0.5) / kRaysInQuarter;
    const double x = quarters < 2 ? 1 - quarters : quarters - 3;
    return {x, (1 - std::abs(x)) * (quarters < 2 ? 1 : -1)};
}

double Cross(QPointF a, QPointF b) {
    return a.x() * b.y() - a.y() * b.x();
}

}  // namespace

ShapeGradient::ShapeGradient(const ShapeLook& look, const QPolygonF& outline, QPointF centre)
    : m_kind(look.gradientKind), m_centre(centre), m_box(outline.boundingRect().translated(-centre)) {
    const double angle = qDegreesToRadians(look.gradientAngle + 90.0);
    // At 0 degrees this is (0, -1), which is up, as y runs down.
    m_direction = {std::cos(angle), -std::sin(angle)};
    for (const QPointF& corner : outline) {
        const double along = QPointF::dotProduct(corner - centre, m_direction);
        m_before = std::max(m_before, -along);
        m_behind = std::max(m_behind, along);
    }
    if (m_kind == ShapeLook::Polygon) MeasureRays(outline.translated(-centre));
}

// Where a ray meets the outline more than once, the farthest place counts.
void ShapeGradient::MeasureRays(const QPolygonF& outline) {
    m_rays.assign(kRays, kTiny);
    for (qsizetype i = 0; i < outline.size(); ++i) {
        QPointF a = outline[i], b = outline[(i + 1) % outline.size()];
        // Ordered so that ray numbers rise from a to b. An edge that points straight at the centre
        // covers no ray and is skipped.
        if (Cross(a, b) < 0) std::swap(a, b);
        if (Cross(a, b) < kTiny) continue;
        const double from = RayNumber(a.x(), a.y());
        double to = RayNumber(b.x(), b.y());
        // An edge seen from the centre spans less than half the circle, so a large step back means
        // that it passes ray 0. From 8000 to 100 becomes 8000 to 8292, and the remainder brings
        // the last rays back to 0 … 99.
        if (to < from - kRaysInQuarter) to += kRays;
        for (int ray = qCeil(from - 0.5); ray + 0.5 <= to; ++ray) {
            const QPointF direction = RayDirection(ray % kRays);
            const double length = Cross(a, b) / Cross(direction, b - a) * PointDistanceExact(direction, {});
            m_rays[ray % kRays] = std::max(m_rays[ray % kRays], length);
        }
    }
}

double ShapeGradient::RayLength(double dx, double dy) const {
    return m_rays[std::min(static_cast<int>(RayNumber(dx, dy)), kRays - 1)];
}

// The floor under the divisor also serves when the gradient's centre lies outside the box and a
// side is at a distance below zero.
QPointF ShapeGradient::BoxShares(double dx, double dy) const {
    return {std::abs(dx) / std::max(kTiny, dx < 0 ? -m_box.left() : m_box.right()),
            std::abs(dy) / std::max(kTiny, dy < 0 ? -m_box.top() : m_box.bottom())};
}

// Each side of the box runs through all colours, clockwise; a point has that of the end of its ray.
double ShapeGradient::ConeShare(double dx, double dy) const {
    const QPointF shares = BoxShares(dx, dy);
    const bool meetsSide = shares.x() > shares.y();
    // The division pushes the point out to the side. In a box from -10 to 10, (5, 2) has the share
    // 0.5 across, meets the right side at y = 4 and gets 14 / 20 = 0.7.
    const double along = meetsSide ? (dy / shares.x() - m_box.top()) / m_box.height()
                                   : (dx / std::max(kTiny, shares.y()) - m_box.left()) / m_box.width();
    return (meetsSide ? dx > 0 : dy < 0) ? along : 1 - along;
}

void ShapeGradient::Indices(QPoint first, int count, uchar* indices) const {
    // Measured from the middle of each pixel.
    const double left = first.x() + 0.5 - m_centre.x(), dy = first.y() + 0.5 - m_centre.y();
    const auto each = [=](auto share) {
        for (int i = 0; i < count; ++i) indices[i] = static_cast<uchar>(ClampToByte(share(left + i) * 255));
    };
    const auto distance = [dy](double dx) { return std::sqrt(dx * dx + dy * dy); };
    switch (m_kind) {
        case ShapeLook::Square:
            return each([&](double dx) {
                const QPointF shares = BoxShares(dx, dy);
                return std::max(shares.x(), shares.y());
            });
        case ShapeLook::Cone:
            return each([&](double dx) { return ConeShare(dx, dy); });
        case ShapeLook::Circle: {
            const double radius = std::hypot(m_box.width(), m_box.height()) / 2;
            return each([&](double dx) { return distance(dx) / radius; });
        }
        case ShapeLook::Polygon:  // the last colour is reached half way to the outline
            return each([&](double dx) { return 2 * distance(dx) / RayLength(dx, dy); });
        default:  // half of the colours lie on either side of the centre
            return each([&](double dx) {
                const double along = dx * m_direction.x() + dy * m_direction.y();
                // Either half is scaled by its own reach, so an off-centre gradient still uses all
                // colours. With 40 pixels of outline ahead, a point 20 ahead gets 0.75.
                return 0.5 + along / 2 / std::max(kTiny, along < 0 ? m_before : m_behind);
            });
    }
}

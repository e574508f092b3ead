/*
 * Builds a path of nodes, arcs and curves, traces it into a polygon, and tests and changes it. The
 * segments are the source, and the outline is derived from them: painting bounds, hit tests and
 * stretching read the outline, so a change to the segments must end in RebuildOutline. Builders
 * and node edits go through FinishBuilding, which also sets the centre afresh. Moves, turns and
 * most stretches go through Transform, which carries the centre along instead.
 */
#include "core/vector/shape.h"

#include <QtMath>
#include <algorithm>

#include "core/base/geometry.h"

namespace {

QPointF ArcVector(const CShapeSegment& arc, double degrees) {
    const double a = qDegreesToRadians(degrees);
    return arc.xAxis * std::cos(a) + arc.yAxis * std::sin(a);
}

// Every quarter ends in a point.
void AppendArcPoints(QPolygonF& outline, const CShapeSegment& arc) {
    constexpr double kApart = 3.81;             // pixels
    constexpr double kFewest = 8, kMost = 256;  // in a quarter; a small arc is still round
    // The longer axis sets the density. With a radius of 100, a quarter is 157 pixels long and
    // gets 41 steps, so a full ellipse gets 164; a radius of 10 would give 4 and is raised to 8.
    const double radius = std::max(PointDistanceExact(arc.xAxis, {}), PointDistanceExact(arc.yAxis, {}));
    const int inQuarter = static_cast<int>(std::clamp(radius * M_PI_2 / kApart, kFewest, kMost));
    const int steps = inQuarter * qRound((arc.end - arc.start) / 90);
    for (int i = 0; i <= steps; ++i)
        outline << arc.points[0] + ArcVector(arc, arc.start + (arc.end - arc.start) * i / steps);
}

// Dividing by one less than the number of samples puts the first at t = 0 and the last at t = 1,
// so the trace begins and ends exactly on the outer control points.
void SampleBezier(QPolygonF& outline, const QPolygonF& controlPoints) {
    for (int i = 0; i < CShape::kCurveSamples; ++i)
        outline << EvalBezierPoint(controlPoints, i / (CShape::kCurveSamples - 1.0));
}

// Whether a line runs through a square around a point; touching it from outside is not enough.
bool Crosses(const QLineF& line, QPointF point, double side) {
    const QPointF way(line.dx(), line.dy()), off = point - line.center();
    const double across = std::abs(way.x()), down = std::abs(way.y());
    return 2 * std::abs(off.x()) < side + across && 2 * std::abs(off.y()) < side + down &&
           2 * std::abs(way.x() * off.y() - way.y() * off.x()) < side * (across + down);
}

QTransform About(QPointF centre, const QTransform& map) {
    return QTransform::fromTranslate(-centre.x(), -centre.y()) * map *
           QTransform::fromTranslate(centre.x(), centre.y());
}

// A rounded corner goes where `map` takes the corner, and keeps its radius as long as there is room for it.
void StretchCorner(CShapeSegment& arc, const QTransform& map, QSizeF room) {
    const auto toCorner = [&] { return ArcVector(arc, arc.start) + ArcVector(arc, arc.end); };
    const QPointF corner = map.map(arc.points[0] + toCorner());
    const auto shrink = [](double side, double radius) {
        return side < 2 * radius ? side / (2 * radius) : 1;
    };
    const QTransform fit =
        QTransform::fromScale(shrink(room.width(), std::hypot(arc.xAxis.x(), arc.yAxis.x())),
                              shrink(room.height(), std::hypot(arc.xAxis.y(), arc.yAxis.y())));
    arc.xAxis = fit.map(arc.xAxis);
    arc.yAxis = fit.map(arc.yAxis);
    arc.points[0] = corner - toCorner();
}

}  // namespace

// A long drag has thousands of control points. Their weights are worked out from the heaviest one outwards,
// each from its neighbour, which neither overflows nor takes the square of their number.
QPointF EvalBezierPoint(const QPolygonF& points, double t) {
    // The early returns also keep t / (1 - t) away from zero and from a division by zero. There
    // must be at least one point.
    if (t <= 0) return points.first();
    if (t >= 1) return points.last();
    const int degree = static_cast<int>(points.size()) - 1, heaviest = qRound(degree * t);
    const double odds = t / (1 - t);
    QPointF sum = points[heaviest];
    // Weights are relative to the heaviest, which counts 1, and the total evens that out at the
    // end. For three points at t = 0.5 the middle one has 1 and its neighbours 0.5 each; divided
    // by 2, that is a quarter, a half and a quarter.
    double total = 1, weight = 1;
    for (int i = heaviest + 1; i <= degree; ++i) {
        weight *= odds * (degree - i + 1) / i;
        sum += points[i] * weight;
        total += weight;
    }
    weight = 1;
    for (int i = heaviest - 1; i >= 0; --i) {
        weight *= (i + 1) / (odds * (degree - i));
        sum += points[i] * weight;
        total += weight;
    }
    return sum / total;
}

void CShape::BuildRectangle(const QRectF& rect) {
    const double left = rect.left(), top = rect.top(), right = rect.right(), bottom = rect.bottom();
    const double x = rect.center().x(), y = rect.center().y();
    for (const QPointF node : {QPointF(left, y),
                               {left, top},
                               {x, top},
                               {right, top},
                               {right, y},
                               {right, bottom},
                               {x, bottom},
                               {left, bottom}})
        m_segments.push_back({.points = {node}});
    FinishBuilding();
}

// Each radius is held to half of its side, so a box of 100 by 20 with radius 15 gets radii of 15
// and 10. The arcs follow each other clockwise, and the straight sides arise where the outline
// joins the end of one to the start of the next.
void CShape::BuildRoundedRect(const QRectF& rect, double radius) {
    const QSizeF radii = (rect.size() / 2).boundedTo({radius, radius});
    const QRectF inner = rect.adjusted(radii.width(), radii.height(), -radii.width(), -radii.height());
    AddArc(inner.topLeft(), radii, 180, 270);
    AddArc(inner.topRight(), radii, 270, 360);
    AddArc(inner.bottomRight(), radii, 0, 90);
    AddArc(inner.bottomLeft(), radii, 90, 180);
    FinishBuilding();
}

void CShape::BuildEllipse(const QRectF& rect) {
    AddArc(rect.center(), rect.size() / 2, 0, 360);
    FinishBuilding();
}

void CShape::BuildPolygon(QPointF centre, QPointF corner, int sides) {
    for (const QPointF& point : RegularPolygon(corner - centre, sides))
        m_segments.push_back({.points = {centre + point}});
    FinishBuilding();
}

void CShape::BuildLine(QPointF from, QPointF to) {
    AddNode(from);
    AddNode(to);
}

void CShape::BuildCurve(const QPolygonF& controlPoints) {
    m_segments.push_back({.type = CShapeSegment::Curve, .points = controlPoints});
    FinishBuilding();
}

void CShape::AddNode(QPointF point) {
    m_segments.push_back({.points = {point}});
    FinishBuilding();
}

// Taking the last point of the segment works for a plain node and for one that is already a curve,
// so this can be called again during the same drag. The control point mirrors the mouse: node (10,
// 10) and drag (14, 10) give (6, 10). A first node has no predecessor, and its curve starts and
// ends in itself. The path must not be empty.
void CShape::MakeSmoothNode(QPointF drag) {
    const QPointF node = m_segments.back().points.last();
    const QPointF before = m_segments.size() > 1 ? m_segments.end()[-2].points.last() : node;
    m_segments.back() = {.type = CShapeSegment::Curve, .points = {before, 2 * node - drag, node}};
    FinishBuilding();
}

void CShape::RemoveLastNode() {
    m_segments.pop_back();
    FinishBuilding();
}

void CShape::AddArc(QPointF centre, QSizeF radii, double start, double end) {
    m_segments.push_back({CShapeSegment::Arc, {centre}, {radii.width(), 0}, {0, radii.height()}, start, end});
}

// Only for changes of the path itself. After a turn the middle of the box may lie elsewhere, and
// taking it anew would let the shape wander with repeated turns.
void CShape::FinishBuilding() {
    RebuildOutline();
    m_centre = m_outline.boundingRect().center();
}

void CShape::RebuildOutline() {
    m_outline.clear();
    for (const CShapeSegment& segment : m_segments) {
        if (segment.type == CShapeSegment::Arc)
            AppendArcPoints(m_outline, segment);
        else if (segment.type == CShapeSegment::Curve)
            SampleBezier(m_outline, segment.points);
        else
            m_outline << segment.points[0];
    }
    // What a sine leaves of a whole number must not fall into the neighbouring pixel.
    const auto tidy = [](double value) { return std::round(value * 4096) / 4096; };
    // Only the traced points are rounded; the segments keep their full precision for the next
    // change.
    for (QPointF& point : m_outline) point = {tidy(point.x()), tidy(point.y())};
}

QPolygonF CShape::Nodes() const {
    QPolygonF nodes;
    for (const CShapeSegment& segment : m_segments) nodes << segment.points;
    return nodes;
}

int CShape::PenSize() const {
    if (look.outlineWidth <= 1) return std::max(1, qRound(scale));
    // Always odd, so that the pen has a middle pixel: width 3 at scale 1 gives 7, width 2 at scale
    // 0.5 gives 3.
    return 2 * static_cast<int>(look.outlineWidth * scale) + 1;
}

bool CShape::HasLineAt(QPointF point, double side) const {
    // An outlined shape is met at least as far out as its pen paints, even when the caller asks
    // for a square of 0; without an outline, 0 finds nothing.
    if (look.outlined) side = std::max(side, PenSize() + 1.0);
    QPolygonF way = m_outline;
    if (look.closed && !way.isEmpty()) way << QPointF(way.first());
    for (qsizetype i = 1; i < way.size(); ++i)
        if (Crosses({way[i - 1], way[i]}, point, side)) return true;
    return false;
}

std::optional<ShapeNode> CShape::HitTestNodes(QPointF point, double reach) const {
    std::optional<ShapeNode> nearest;
    for (int s = 0; s < std::ssize(m_segments); ++s)
        for (int p = 0; p < m_segments[s].points.size(); ++p) {
            const double distance = PointDistanceExact(m_segments[s].points[p], point);
            // The reach shrinks to each node found. Of several points on the same spot, the first
            // in the path wins.
            if (distance >= reach) continue;
            reach = distance;
            nearest = {s, p};
        }
    return nearest;
}

void CShape::MoveNode(ShapeNode node, QPointF to) {
    QPolygonF& points = m_segments[node.segment].points;
    points[node.point] = to;
    // A curve begins at the node before it, and stays there.
    const size_t next = node.segment + 1;
    if (node.point == points.size() - 1 && next < m_segments.size() &&
        m_segments[next].type == CShapeSegment::Curve)
        m_segments[next].points[0] = to;
    FinishBuilding();
}

void CShape::Transform(const QTransform& map) {
    // The axes are directions from the centre, so the shift must be left out, or moving a shape
    // would lengthen them.
    const QTransform turn(map.m11(), map.m12(), map.m21(), map.m22(), 0, 0);
    for (CShapeSegment& segment : m_segments) {
        segment.points = map.map(segment.points);
        segment.xAxis = turn.map(segment.xAxis);
        segment.yAxis = turn.map(segment.yAxis);
    }
    m_centre = map.map(m_centre);
    RebuildOutline();
}

void CShape::Move(QPointF by) {
    Transform(QTransform::fromTranslate(by.x(), by.y()));
}

void CShape::Rotate(double degrees) {
    // With y running down, a positive angle would turn clockwise, hence the minus.
    Transform(About(m_centre, QTransform().rotate(-degrees)));
}

bool CShape::Resize(QPointF by) {
    const QSizeF box = m_outline.boundingRect().size(), wanted = box + QSizeF(by.x(), by.y());
    // A level line has no height to stretch.
    const auto factor = [](double now, double then) { return now < 1 ? 1 : then < 1 ? 0 : then / now; };
    const double x = factor(box.width(), wanted.width()), y = factor(box.height(), wanted.height());
    if (x == 0 || y == 0) return false;
    const QTransform map = About(m_centre, QTransform::fromScale(x, y));
    // Several arcs make a rounded rectangle, whose corners keep their radii. An ellipse is a
    // single arc and is stretched as a whole. The centre needs no update here, since the map
    // leaves it in place.
    if (m_segments.size() > 1 && m_segments[0].type == CShapeSegment::Arc) {
        for (CShapeSegment& arc : m_segments) StretchCorner(arc, map, {box.width() * x, box.height() * y});
        RebuildOutline();
    } else {
        Transform(map);
    }
    return true;
}

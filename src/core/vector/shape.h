#pragma once

#include <QPolygonF>
#include <QRectF>
#include <QTransform>
#include <optional>
#include <vector>

#include "core/vector/shape_look.h"

// A piece of a shape's path.
struct CShapeSegment {
    enum Type { Node, Arc, Curve };

    Type type = Node;
    QPolygonF points;  // the node, the centre of the arc, or the control points of the curve

    // An arc runs through centre + xAxis · cos a + yAxis · sin a. Two vectors, unlike two radii, stay exact
    // however the shape is turned and stretched.
    QPointF xAxis, yAxis;
    double start = 0, end = 0;  // degrees
};

// A point of the path that can be dragged.
struct ShapeNode {
    int segment = 0;
    int point = 0;
};

// A vector shape: a path of segments, the polygon that is traced from it, and how that is painted. Points are
// canvas coordinates; whole numbers are the corners of pixels. Whatever changes the path traces it anew.
class CShape {
  public:
    static constexpr int kCurveSamples = 30;

    ShapeLook look;
    // Canvas pixels to a pixel of the window in which the shape was drawn. The outline's width counts in
    // those, so that it is as thick as it looked.
    double scale = 1;

    // The builders append to the path.
    void BuildRectangle(const QRectF& rect);  // eight nodes, clockwise from the middle of the left side
    void BuildRoundedRect(const QRectF& rect, double radius);
    void BuildEllipse(const QRectF& rect);
    // Equal sides; clockwise, and `corner` comes last.
    void BuildPolygon(QPointF centre, QPointF corner, int sides);
    void BuildLine(QPointF from, QPointF to);
    void BuildCurve(const QPolygonF& controlPoints);

    // The pen: a new last node, and the drag that bends the way to it. The curve gives way to the other side.
    void AddNode(QPointF point);
    void MakeSmoothNode(QPointF drag);
    void RemoveLastNode();

    const std::vector<CShapeSegment>& Segments() const { return m_segments; }
    const QPolygonF& Outline() const { return m_outline; }
    QPolygonF Nodes() const;
    QPointF Centre() const { return m_centre; }  // of turning and stretching
    QPointF GradientCentre() const { return m_outline.boundingRect().center() + look.gradientOffset; }
    // Side of the square pen that draws the outline, in canvas pixels.
    int PenSize() const;

    bool Contains(QPointF point) const { return m_outline.containsPoint(point, Qt::WindingFill); }
    // Whether the painted line covers the pixel at a point, or runs through a square of this side around it.
    bool HasLineAt(QPointF point, double side = 0) const;
    // The nearest node that is less than `reach` away.
    std::optional<ShapeNode> HitTestNodes(QPointF point, double reach) const;

    void MoveNode(ShapeNode node, QPointF to);
    void Move(QPointF by);
    void Rotate(double degrees);  // against the clock
    // Makes the outline's box wider and higher by so much. False, and nothing changes, when none would be
    // left.
    bool Resize(QPointF by);

  private:
    void AddArc(QPointF centre, QSizeF radii, double start, double end);
    void FinishBuilding();
    void Transform(const QTransform& map);
    void RebuildOutline();

    std::vector<CShapeSegment> m_segments;
    QPolygonF m_outline;
    QPointF m_centre;
};

// The point at t (0 … 1) of the one Bézier curve that all control points make.
QPointF EvalBezierPoint(const QPolygonF& controlPoints, double t);

#pragma once

#include <QPoint>
#include <QPointF>
#include <vector>

// A smooth curve through control points, in list order: a natural cubic spline whose tangents follow from the
// lengths of neighbouring chords. Points that repeat their neighbour count once.
class CSplineCurve {
  public:
    explicit CSplineCurve(const std::vector<QPoint>& points);

    // The curve as points about four pixels apart, truncated to whole pixels. Each segment brings its start
    // and its end, so an inner control point stands there twice in a row. Fewer than two control points give
    // what there is.
    std::vector<QPoint> Generate() const;
    // The same points where they really lie, to draw a smooth line through.
    std::vector<QPointF> GenerateExact() const;

  private:
    void Compute();

    struct Node {
        float x, y;
        float dx = 0, dy = 0;  // chord to the next control point
        float bx = 0, by = 0;  // tangent here
        float ratio = 1;       // length of this chord by that of the next one
    };
    std::vector<Node> m_nodes;
};

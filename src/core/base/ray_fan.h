#pragma once

#include <QPoint>
#include <cstdlib>
#include <span>
#include <vector>

// Lights, blots and dents cover a shape with a fan of rays: one from its centre to every pixel of its
// outline.

// Points of an ellipse, about four pixels apart, from one step after `start` to one step after `end`. Angles
// are degrees from the x axis towards the y axis; equal ends mean a full turn. Without a radius: the centre.
std::vector<QPoint> EllipseOutline(QPoint centre, int rx, int ry, double rotation = 0, double start = 0,
                                   double end = 360);

// The straight way between two pixels, in |dx| + |dy| steps. Neighbouring steps may share a pixel.
class Walk {
  public:
    Walk(QPoint from, QPoint to)
        : m_from(from), m_way(to - from), m_length(std::abs(m_way.x()) + std::abs(m_way.y())) {}

    int Length() const { return m_length; }
    QPoint From() const { return m_from; }
    QPoint To() const { return m_from + m_way; }
    // Step 0 is the start and step Length() the end; later steps lie beyond it.
    QPoint operator[](int step) const {
        if (m_length == 0) return m_from;
        return m_from + QPoint(static_cast<int>(qint64(step) * m_way.x() / m_length),
                               static_cast<int>(qint64(step) * m_way.y() / m_length));
    }

  private:
    QPoint m_from;
    QPoint m_way;
    int m_length;
};

// Whether a walk visits its last step.
enum class WalkEnd { Excluded, Included };

// `visit(pixel, step)` for each step of a walk.
template <class Visit>
void ForEachStep(const Walk& walk, WalkEnd end, Visit&& visit) {
    const int count = walk.Length() + (end == WalkEnd::Included);
    for (int step = 0; step < count; ++step) visit(walk[step], step);
}

// The side from corner `index` to the next one; the last side leads back to the first corner.
inline Walk OutlineSide(std::span<const QPoint> outline, int index) {
    return Walk(outline[index], outline[(index + 1) % outline.size()]);
}

// Whether an outline has the side from its last corner back to its first.
enum class OutlineEnds { Open, Closed };

// `visit(ray)` with the walk from `centre` to each pixel of the outline, in the outline's order. With
// WalkEnd::Included every corner has two rays, one for each of its sides.
template <class Visit>
void ForEachRay(QPoint centre, std::span<const QPoint> outline, OutlineEnds ends, WalkEnd end,
                Visit&& visit) {
    const int sides = static_cast<int>(outline.size()) - (ends == OutlineEnds::Open);
    for (int side = 0; side < sides; ++side)
        ForEachStep(OutlineSide(outline, side), end, [&](QPoint rim, int) { visit(Walk(centre, rim)); });
}

#pragma once

#include <QPointF>
#include <QPolygonF>
#include <QSize>
#include <array>
#include <optional>

// Three rows and three columns of points over a picture, joined by six edges, and the four cells between
// them. Places are shares of the picture's width and height, y counted downwards: as made, the mesh spans 0
// to 1. So one mesh gives the same shape at every size.
class Mesh {
  public:
    // Points are numbered: the grid column by column, each from the bottom; then a tangent handle for each
    // half of each edge. Edges are the rows from the bottom, then the columns from the left.
    static constexpr int kGridPoints = 9, kEdges = 6, kPoints = kGridPoints + 2 * kEdges, kCentre = 4;
    enum Cell { BottomLeft, BottomRight, TopLeft, TopRight };
    enum class Edges { Curved, Straight };
    // Which cell covers the others where they overlap.
    enum class Front { TopLeft, BottomLeft, TopRight, BottomRight, Chosen };

    // The halves of edges around a cell; each runs rightwards or upwards.
    struct Sides {
        QPolygonF lower, upper, left, right;
    };

    Mesh();

    // Nothing for a handle that has not been placed.
    std::optional<QPointF> Point(int index) const { return m_points[index]; }
    void MovePoint(int index, QPointF place) { m_points[index] = place; }
    // Whether every pixel would stay where it is.
    bool IsUntouched() const;

    // Curves depend on the proportions of the picture.
    Sides SidesOf(Cell cell, const QSize& picture) const;
    std::optional<Cell> CellAt(QPointF place, const QSize& picture) const;
    // Puts the four handles of a cell on its sides, above, below and beside `place`, and tells their numbers.
    std::array<int, 4> PlaceHandles(Cell cell, QPointF place, const QSize& picture);
    // From the back to the front.
    std::array<Cell, 4> DrawingOrder() const;

    Edges edges = Edges::Straight;
    Front front = Front::Chosen;
    int chosen = kCentre;  // the point that was pressed last; -1 for none

  private:
    QPolygonF HalfEdge(int handle, const QSize& picture) const;

    std::array<std::optional<QPointF>, kPoints> m_points;
};

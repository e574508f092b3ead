/*
 * Keeps grid points and handles in one numbered array and turns edge, half and cell into indexes
 * by arithmetic. HalfEdge builds the line of one half of an edge, and the sides of cells, the
 * search for a cell and the placing of handles all rest on it. Grid points are set from the start,
 * while a handle stays empty until it is placed or moved.
 */
#include "core/transform/mesh.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "core/base/spline_curve.h"

namespace {

constexpr int kRows = 3;
constexpr double kNothing = 1e-6;

// Point 5 is in column 1, row 2 from the bottom, so at (0.5, 0).
QPointF HomeOf(int gridPoint) {
    return {gridPoint / 3 * 0.5, 1 - gridPoint % 3 * 0.5};
}

// The first, middle or last grid point of an edge.
int GridPoint(int edge, int along) {
    // The last point of edge 1, the middle row, is 2 * 3 + 1 = 7; the first of edge 5, the right
    // column, is 6.
    return edge < kRows ? along * 3 + edge : (edge - kRows) * 3 + along;
}

int HandleOf(int edge, int half) {
    // Edge 4, half 1 gives handle 9 + 8 + 1 = 18, which EdgeOf and HalfOf take apart again.
    return Mesh::kGridPoints + 2 * edge + half;
}
int EdgeOf(int handle) {
    return (handle - Mesh::kGridPoints) / 2;
}
int HalfOf(int handle) {
    return (handle - Mesh::kGridPoints) % 2;
}

// Of the lower, upper, left and right side.
std::array<int, 4> HandlesOf(Mesh::Cell cell) {
    // Relies on the order of the enum Cell: TopRight is 3, so column 1 and row 1, with the handles
    // 12, 14, 18 and 20.
    const int column = cell % 2, row = cell / 2;
    return {HandleOf(row, column), HandleOf(row + 1, column), HandleOf(kRows + column, row),
            HandleOf(kRows + column + 1, row)};
}

// The part of the spline through `controls` from control point `first` to `last`.
QPolygonF CurveBetween(const QPolygonF& controls, int first, int last, const QSize& picture) {
    // Splines go through whole points, so they are worked out on a fine grid of the picture's proportions.
    // Its sides are even: an edge that nobody moved has its middle on a whole point, too.
    constexpr int kFine = 1024;
    // A picture of 4000 by 2000 gets a grid of 2048 by 1024; a very thin one still gets 64 on its
    // short side.
    const QSize fine = 2 * picture.scaled(kFine, kFine, Qt::KeepAspectRatio).expandedTo({32, 32});
    std::vector<QPoint> whole;
    for (const QPointF& point : controls)
        whole.push_back(QPointF(point.x() * fine.width(), point.y() * fine.height()).toPoint());
    const std::vector<QPointF> curve = CSplineCurve(whole).GenerateExact();

    QPolygonF part;
    auto at = curve.begin();
    for (int i = 1; i <= last; ++i) {
        if (i > first) part << controls[i - 1];
        // Walks on to the next control point in turn, dropping what comes before `first`. The
        // controls themselves go in unrounded, so that both halves of an edge meet in exactly the
        // same point.
        for (; at != curve.end() && (*at - whole[i]).manhattanLength() > 0.01; ++at)
            if (i > first) part << QPointF(at->x() / fine.width(), at->y() / fine.height());
    }
    return part << controls[last];
}

// Where a line first comes to the x, or the y, of `place`.
std::optional<QPointF> Crossing(const QPolygonF& line, QPointF place, bool byX) {
    const auto beyond = [&](QPointF point) { return byX ? point.x() - place.x() : point.y() - place.y(); };
    for (int i = 1; i < line.size(); ++i) {
        const double from = beyond(line[i - 1]), to = beyond(line[i]);
        // A change of sign means that the place is passed: -0.1 and 0.3 give a share of 0.25. Two
        // equal values are left out, as they would divide by zero.
        if (from * to <= 0 && from != to) return line[i - 1] + (line[i] - line[i - 1]) * (from / (from - to));
    }
    return {};
}

}  // namespace

Mesh::Mesh() {
    for (int i = 0; i < kGridPoints; ++i) m_points[i] = HomeOf(i);
}

bool Mesh::IsUntouched() const {
    for (int i = 0; i < kPoints; ++i) {
        if (!m_points[i]) continue;
        // A handle bends nothing while it lies between the ends of its half.
        const QPointF from = HomeOf(i < kGridPoints ? i : GridPoint(EdgeOf(i), HalfOf(i)));
        const QPointF to = HomeOf(i < kGridPoints ? i : GridPoint(EdgeOf(i), HalfOf(i) + 1));
        // Untouched edges run level or upright, so a detour through the point is longer unless it
        // lies between the ends. On the top edge from (0, 0) to (0.5, 0), a handle at (0.25, 0.1)
        // makes 0.7 instead of 0.5. For a grid point both ends are its home, so a shift counts at
        // once.
        const double way = (*m_points[i] - from).manhattanLength() + (to - *m_points[i]).manhattanLength();
        if (way > (to - from).manhattanLength() + kNothing) return false;
    }
    return true;
}

QPolygonF Mesh::HalfEdge(int handle, const QSize& picture) const {
    const int edge = EdgeOf(handle), half = HalfOf(handle);
    QPolygonF controls;
    std::array<int, 3> grid;  // where the grid points stand among them
    for (int along = 0; along < 3; ++along) {
        grid[along] = static_cast<int>(controls.size());
        controls << *m_points[GridPoint(edge, along)];
        if (along < 2 && m_points[HandleOf(edge, along)]) controls << *m_points[HandleOf(edge, along)];
    }
    // The spline is given the controls of the whole edge, not just of this half. With a handle in
    // the first half only, `grid` is 0, 2, 3, and the second half runs from control 2 to 3.
    if (edges == Edges::Curved) return CurveBetween(controls, grid[half], grid[half + 1], picture);
    return controls.mid(grid[half], grid[half + 1] - grid[half] + 1);
}

Mesh::Sides Mesh::SidesOf(Cell cell, const QSize& picture) const {
    const auto [lower, upper, left, right] = HandlesOf(cell);
    return {HalfEdge(lower, picture), HalfEdge(upper, picture), HalfEdge(left, picture),
            HalfEdge(right, picture)};
}

std::optional<Mesh::Cell> Mesh::CellAt(QPointF place, const QSize& picture) const {
    for (const Cell cell : {BottomLeft, BottomRight, TopLeft, TopRight}) {
        Sides sides = SidesOf(cell, picture);
        // Sides run rightwards or upwards, so these two are turned round to make one closed
        // outline: along the bottom, up, back and down.
        std::ranges::reverse(sides.upper);
        std::ranges::reverse(sides.left);
        const QPolygonF around = sides.lower + sides.right + sides.upper + sides.left;
        if (around.containsPoint(place, Qt::WindingFill)) return cell;
    }
    return {};
}

std::array<int, 4> Mesh::PlaceHandles(Cell cell, QPointF place, const QSize& picture) {
    const Mesh before = *this;
    const std::array<int, 4> handles = HandlesOf(cell);
    // A handle on a row takes the x of `place`, one on a column its y. Where the side never comes
    // there, the handle stays as it was, though its number is returned all the same.
    for (const int handle : handles)
        if (const auto point = Crossing(before.HalfEdge(handle, picture), place, EdgeOf(handle) < kRows))
            m_points[handle] = point;
    return handles;
}

std::array<Mesh::Cell, 4> Mesh::DrawingOrder() const {
    // Rows follow the enum Front, and each ends with the cell it is named after, since the last
    // one drawn covers the others.
    constexpr std::array<Cell, 4> kByFront[] = {{TopRight, BottomRight, BottomLeft, TopLeft},
                                                {TopRight, BottomRight, TopLeft, BottomLeft},
                                                {BottomLeft, TopLeft, BottomRight, TopRight},
                                                {TopLeft, BottomLeft, TopRight, BottomRight}};
    const auto inFront = [&](Front which) { return kByFront[static_cast<int>(which)]; };
    if (front != Front::Chosen) return inFront(front);
    // The cell at the pressed point comes to the front: points 0, 1 and 3 lie at the bottom left.
    // The centre, point 8, handles and -1 fall through to the top right.
    if (chosen == 0 || chosen == 1 || chosen == 3) return inFront(Front::BottomLeft);
    if (chosen == 2) return {BottomRight, TopRight, BottomLeft, TopLeft};
    if (chosen == 5) return {BottomLeft, BottomRight, TopLeft, TopRight};
    return inFront(chosen == 6 || chosen == 7 ? Front::BottomRight : Front::TopRight);
}

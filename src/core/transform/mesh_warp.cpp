#include "core/transform/mesh_warp.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "core/picture/paint.h"
#include "core/transform/color_between.h"

namespace {

constexpr int kSteps = 64;  // a cell is drawn as so many times so many flat pieces

// A place in the result, and the place in the picture that it shows.
struct Knot {
    QPointF to, from;
};

// kSteps + 1 points of a side, in pixels, at equal distances along it.
std::vector<QPointF> EvenPoints(QPolygonF side, const QSize& size) {
    std::vector<double> way;
    for (int i = 0; i < side.size(); ++i) {
        side[i] = QPointF(side[i].x() * size.width(), side[i].y() * size.height());
        way.push_back(i == 0 ? 0 : way.back() + (side[i] - side[i - 1]).manhattanLength());
    }
    std::vector<QPointF> points{side.front()};
    for (int step = 1, i = 1; step < kSteps; ++step) {
        const double wanted = way.back() * step / kSteps;
        while (way[i] < wanted) ++i;
        const double share = way[i] > way[i - 1] ? (wanted - way[i - 1]) / (way[i] - way[i - 1]) : 0;
        points.push_back(side[i - 1] + (side[i] - side[i - 1]) * share);
    }
    points.push_back(side.back());
    return points;
}

// Row by row from the bottom. The left and right sides give each knot its x, the lower and upper ones its y.
std::vector<Knot> KnotsOf(const Mesh& mesh, Mesh::Cell cell, const QSize& size) {
    const Mesh::Sides sides = mesh.SidesOf(cell, size);
    const auto lower = EvenPoints(sides.lower, size), upper = EvenPoints(sides.upper, size);
    const auto left = EvenPoints(sides.left, size), right = EvenPoints(sides.right, size);
    std::vector<Knot> knots;
    for (int j = 0; j <= kSteps; ++j)
        for (int i = 0; i <= kSteps; ++i) {
            const double u = static_cast<double>(i) / kSteps, v = static_cast<double>(j) / kSteps;
            knots.push_back(
                {{std::lerp(left[j].x(), right[j].x(), u), std::lerp(lower[i].y(), upper[i].y(), v)},
                 {(cell % 2 + u) / 2 * size.width(), (1 - (cell / 2 + v) / 2) * size.height()}});
        }
    return knots;
}

std::vector<std::vector<Knot>> CellsOf(const Mesh& mesh, const QSize& size) {
    std::vector<std::vector<Knot>> cells;
    for (const Mesh::Cell cell : mesh.DrawingOrder()) cells.push_back(KnotsOf(mesh, cell, size));
    return cells;
}

QRect ExtentOf(const std::vector<std::vector<Knot>>& cells) {
    QPolygonF all;
    for (const std::vector<Knot>& knots : cells)
        for (const Knot& knot : knots) all << knot.to;
    const QRectF box = all.boundingRect();
    const QPoint corner = box.topLeft().toPoint(), size = box.bottomRight().toPoint() - corner;
    return QRect(corner, QSize(size.x(), size.y()).expandedTo({1, 1}));
}

// The first pixel whose middle lies at or behind a place.
int PixelFrom(double place) {
    return static_cast<int>(std::ceil(place - 0.5));
}

Knot KnotAtHeight(const Knot& top, const Knot& bottom, double y) {
    const double share = (y - top.to.y()) / (bottom.to.y() - top.to.y());
    return {top.to + (bottom.to - top.to) * share, top.from + (bottom.from - top.from) * share};
}

// Lays the colours along a line of the picture, which begins at `start` and takes a step a pixel, over what
// is there: where the picture folds, its soft edges let that shine through.
VEMO_WIDE void LayLine(const ConstRows& from, QPointF start, QPointF step, QRgb* to, int width) {
    for (int x = 0; x < width; ++x) {
        const QRgb color =
            ColorBetween<Beyond::Itself>(from, start.x() + x * step.x(), start.y() + x * step.y());
        to[x] = qAlpha(color) == 255 ? color : LayPaint(to[x], color, qAlpha(color));
    }
}

// Some rows of the result, and the picture that is drawn into them.
struct Band {
    void DrawSpan(int y, Knot left, Knot right) const {
        if (left.to.x() > right.to.x()) std::swap(left, right);
        const int begin = std::max(0, PixelFrom(left.to.x()));
        const int stop = std::min(to.Width(), PixelFrom(right.to.x()));
        if (begin >= stop) return;
        const QPointF step = (right.from - left.from) * (1 / (right.to.x() - left.to.x()));
        LayLine(from, left.from + step * (begin + 0.5 - left.to.x()), step, to[y] + begin, stop - begin);
    }

    // Neighbours work out the edge between them in the same way, so that no pixel falls between two.
    void DrawTriangle(const Knot* top, const Knot* middle, const Knot* bottom) const {
        if (top->to.y() > middle->to.y()) std::swap(top, middle);
        if (middle->to.y() > bottom->to.y()) std::swap(middle, bottom);
        if (top->to.y() > middle->to.y()) std::swap(top, middle);
        if (bottom->to.y() < first || top->to.y() > end) return;
        const int stop = std::min(end, PixelFrom(bottom->to.y()));
        for (int y = std::max(first, PixelFrom(top->to.y())); y < stop; ++y) {
            const double height = y + 0.5;
            DrawSpan(y, KnotAtHeight(*top, *bottom, height),
                     height < middle->to.y() ? KnotAtHeight(*top, *middle, height)
                                             : KnotAtHeight(*middle, *bottom, height));
        }
    }

    void DrawCell(const std::vector<Knot>& knots) const {
        for (int j = 0; j < kSteps; ++j)
            for (int i = 0; i < kSteps; ++i) {
                const Knot *lower = &knots[j * (kSteps + 1) + i], *upper = lower + kSteps + 1;
                DrawTriangle(lower, lower + 1, upper);
                DrawTriangle(lower + 1, upper, upper + 1);
            }
    }

    ConstRows from;
    Rows to;
    int first, end;
};

}  // namespace

QPoint WarpedPlace(const QSize& size, const Mesh& mesh) {
    return ExtentOf(CellsOf(mesh, size)).topLeft();
}

Warped MeshWarp(const QImage& picture, const Mesh& mesh) {
    if (picture.isNull() || mesh.IsUntouched()) return {picture, {}};
    std::vector<std::vector<Knot>> cells = CellsOf(mesh, picture.size());
    const QRect extent = ExtentOf(cells);
    for (std::vector<Knot>& knots : cells)
        for (Knot& knot : knots) knot.to -= extent.topLeft();

    QImage result = NewPicture(extent.width(), extent.height());
    if (result.isNull()) return {};
    TakeResolution(result, picture);
    const ConstRows from = ReadRows(picture);
    const Rows to = WriteRows(result);
    ForEachBand(
        to.Height(),
        [&](int first, int end) {
            for (const std::vector<Knot>& knots : cells) Band{from, to, first, end}.DrawCell(knots);
        },
        48);
    return {result, extent.topLeft()};
}

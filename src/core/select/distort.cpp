#include "core/select/distort.h"

#include <algorithm>
#include <cmath>

#include "core/base/geometry.h"
#include "core/base/rows.h"

namespace {

using Line = std::vector<QPointF>;

double Length(const Line& line) {
    double length = 0;
    for (size_t i = 1; i < line.size(); ++i) length += PointDistanceExact(line[i], line[i - 1]);
    return length;
}

// From one point to another with a tangent at each, as points about four pixels apart.
Line Curve(QPointF from, QPointF to, QPointF tangentFrom, QPointF tangentTo) {
    const int steps = std::max(1, static_cast<int>(PointDistanceExact(from, to) / 4));
    Line line;
    for (int i = 0; i <= steps; ++i) {
        const double t = static_cast<double>(i) / steps;
        line.push_back(from + t * t * (3 - 2 * t) * (to - from) + t * (t - 1) * (t - 1) * tangentFrom +
                       t * t * (t - 1) * tangentTo);
    }
    return line;
}

// A line of the frame, divided at its middle handle.
struct Halves {
    Line first, second;

    // The natural spline through three points has a closed form. It is worked out here, in fractions of
    // pixels, so that a straight frame leaves a selection exactly as it is.
    Halves(QPointF a, QPointF middle, QPointF b, bool curved) : first{a, middle}, second{middle, b} {
        if (!curved || a == middle || b == middle) return;
        const QPointF before = middle - a, behind = b - middle;
        const double ratio = PointDistanceExact(a, middle) / PointDistanceExact(middle, b);
        const QPointF tangent = (before + ratio * ratio * behind) / (ratio + ratio * ratio);
        first = Curve(a, middle, (3 * before - ratio * tangent) / 2, ratio * tangent);
        second = Curve(middle, b, tangent, (3 * behind - tangent) / 2);
    }
};

// Exactly the line's own ends at 0 and 1.
QPointF At(const Line& line, double part) {
    const double place = part * (line.size() - 1);
    const size_t i = std::min(static_cast<size_t>(place), line.size() - 2);
    return (i + 1 - place) * line[i] + (place - i) * line[i + 1];
}

// Where a point of the mask comes to lie.
struct Corner {
    double x, y;  // in the result
    double s, t;  // in the mask
};

// Four lines that bound a quarter of the frame, and the part of the mask that belongs there.
struct Quarter {
    const Line &top, &bottom, &left, &right;
    QRect source;

    QPointF PointAt(double u, double v) const {
        const QPointF across = (1 - v) * At(top, u) + v * At(bottom, u);
        const QPointF down = (1 - u) * At(left, v) + u * At(right, v);
        const QPointF corners = (1 - v) * ((1 - u) * top.front() + u * top.back()) +
                                v * ((1 - u) * bottom.front() + u * bottom.back());
        return across + down - corners;
    }
};

// The level at a place in the mask, mixed from the four pixels around it. What is mixed is how much they
// count, which begins at 128: the mean of the levels would make every edge thinner.
uchar LevelAt(const RowsOf<const uchar>& levels, double x, double y) {
    constexpr int kNothing = 128;
    x = std::clamp(x - 0.5, 0.0, levels.Width() - 1.0);
    y = std::clamp(y - 0.5, 0.0, levels.Height() - 1.0);
    const int left = static_cast<int>(x), right = std::min(left + 1, levels.Width() - 1);
    const int top = static_cast<int>(y), bottom = std::min(top + 1, levels.Height() - 1);
    const auto mixed = [&, part = x - left](const uchar* row) {
        const int from = std::max<int>(row[left], kNothing), to = std::max<int>(row[right], kNothing);
        return from + part * (to - from);
    };
    const double above = mixed(levels[top]), below = mixed(levels[bottom]);
    const int level = static_cast<int>(above + (y - top) * (below - above) + 0.5);
    return level > kNothing ? level : levels[static_cast<int>(y + 0.5)][static_cast<int>(x + 0.5)];
}

// Draws the rows `first` … `end - 1` of a triangle. Triangles that share an edge neither overlap nor leave a
// gap: a pixel belongs to the one that holds its centre.
void DrawTriangle(const RowsOf<const uchar>& levels, const Corner (&c)[3], CMaskBitmap& result, int first,
                  int end) {
    const double lowest = std::min({c[0].y, c[1].y, c[2].y}), highest = std::max({c[0].y, c[1].y, c[2].y});
    if (highest < first || lowest > end) return;
    const double x1 = c[1].x - c[0].x, y1 = c[1].y - c[0].y, x2 = c[2].x - c[0].x, y2 = c[2].y - c[0].y;
    const double area = x1 * y2 - x2 * y1;
    if (std::abs(area) < 1e-9) return;
    const auto slopes = [&](double d1, double d2) {
        return QPointF((d1 * y2 - d2 * y1) / area, (d2 * x1 - d1 * x2) / area);
    };
    const QPointF s = slopes(c[1].s - c[0].s, c[2].s - c[0].s), t = slopes(c[1].t - c[0].t, c[2].t - c[0].t);

    first = std::max(first, static_cast<int>(std::ceil(lowest - 0.5)));
    end = std::min(end, static_cast<int>(std::ceil(highest - 0.5)));
    for (int y = first; y < end; ++y) {
        const double middle = y + 0.5;
        double from = result.GetWidth(), to = 0;
        for (int i = 0; i < 3; ++i) {
            const Corner *upper = &c[i], *lower = &c[(i + 1) % 3];
            if (upper->y > lower->y) std::swap(upper, lower);
            if (upper->y > middle || lower->y <= middle) continue;
            const double x = upper->x + (middle - upper->y) * (lower->x - upper->x) / (lower->y - upper->y);
            from = std::min(from, x);
            to = std::max(to, x);
        }
        const int left = std::max(0, static_cast<int>(std::ceil(from - 0.5)));
        const int right = std::min(result.GetWidth(), static_cast<int>(std::ceil(to - 0.5)));
        uchar* row = result.GetRow(y);
        for (int x = left; x < right; ++x) {
            const double dx = x + 0.5 - c[0].x, dy = middle - c[0].y;
            const uchar level =
                LevelAt(levels, c[0].s + s.x() * dx + s.y() * dy, c[0].t + t.x() * dx + t.y() * dy);
            row[x] = std::max(row[x], level);  // where the frame folds, the union
        }
    }
}

// In `cells` × `cells` parts, in each of which the change of place is as good as even.
void DrawQuarter(const CMaskBitmap& mask, const Quarter& quarter, int cells, CMaskBitmap& result) {
    if (quarter.source.isEmpty()) return;
    std::vector<Corner> corners;
    corners.reserve((cells + 1) * (cells + 1));
    for (int j = 0; j <= cells; ++j)
        for (int i = 0; i <= cells; ++i) {
            const double u = static_cast<double>(i) / cells, v = static_cast<double>(j) / cells;
            const QPointF p = quarter.PointAt(u, v) - result.GetOrigin();
            corners.push_back({p.x(), p.y(), quarter.source.left() + u * quarter.source.width(),
                               quarter.source.top() + v * quarter.source.height()});
        }
    const RowsOf<const uchar> levels = mask.Levels();
    ForEachBand(result.GetHeight(), [&](int first, int end) {
        for (int j = 0; j < cells; ++j)
            for (int i = 0; i < cells; ++i) {
                const Corner* above = &corners[j * (cells + 1) + i];
                const Corner* below = above + cells + 1;
                DrawTriangle(levels, {above[0], above[1], below[0]}, result, first, end);
                DrawTriangle(levels, {above[1], below[1], below[0]}, result, first, end);
            }
    });
}

}  // namespace

std::vector<std::vector<QPointF>> FrameLinesThrough(const std::array<QPoint, 9>& points, bool curved) {
    static constexpr int kLines[6][3] = {{0, 3, 6}, {1, 4, 7}, {2, 5, 8}, {0, 1, 2}, {3, 4, 5}, {6, 7, 8}};
    std::vector<Line> lines;
    for (const auto& [a, b, c] : kLines) {
        Halves halves(points[a], points[b], points[c], curved);
        halves.first.insert(halves.first.end(), halves.second.begin() + 1, halves.second.end());
        lines.push_back(std::move(halves.first));
    }
    return lines;
}

CMaskBitmap DistortMask(const CMaskBitmap& mask, const std::array<QPoint, 9>& points, bool curved,
                        const QRect& bounds) {
    CMaskBitmap result;
    if (!mask.IsValid()) return result;
    QPointF first = points[0], last = points[0];
    for (const Line& line : FrameLinesThrough(points, curved))
        for (const QPointF& p : line) {
            first = QPointF(std::min(first.x(), p.x()), std::min(first.y(), p.y()));
            last = QPointF(std::max(last.x(), p.x()), std::max(last.y(), p.y()));
        }
    if (!result.CreateBlank(QRectF(first, last).toAlignedRect() & bounds)) return result;

    const auto row = [&](int i) { return Halves(points[i], points[3 + i], points[6 + i], curved); };
    const auto column = [&](int i) {
        return Halves(points[3 * i], points[3 * i + 1], points[3 * i + 2], curved);
    };
    const Halves top = row(0), middle = row(1), bottom = row(2);
    const Halves left = column(0), centre = column(1), right = column(2);
    const int w = mask.GetWidth(), h = mask.GetHeight(), hw = w / 2, hh = h / 2;
    // The same number for all, so that neighbours divide the line between them at the same points and leave
    // no pixel out.
    double longest = 0;
    for (const Halves* line : {&top, &middle, &bottom, &left, &centre, &right})
        longest = std::max({longest, Length(line->first), Length(line->second)});
    const int cells = std::clamp(static_cast<int>(longest / 4), 1, 256);
    const Quarter quarters[] = {
        {top.first, middle.first, left.first, centre.first, QRect(0, 0, hw, hh)},
        {top.second, middle.second, centre.first, right.first, QRect(hw, 0, w - hw, hh)},
        {middle.first, bottom.first, left.second, centre.second, QRect(0, hh, hw, h - hh)},
        {middle.second, bottom.second, centre.second, right.second, QRect(hw, hh, w - hw, h - hh)},
    };
    for (const Quarter& quarter : quarters) DrawQuarter(mask, quarter, cells, result);
    return result;
}

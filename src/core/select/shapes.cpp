/*
 * Turns a rectangle, an ellipse or a polygon into a mask of the shape's box cut by `bounds`.
 * Ellipse and polygon work row by row: they find where the outline meets the row's centre line and
 * fill the pixels whose centres lie between. A mask that can't be made is returned as it is, so
 * the result may be invalid.
 */
#include "core/select/shapes.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "core/base/rows.h"

CMaskBitmap RectMask(const QRect& rect, const QRect& bounds) {
    CMaskBitmap mask(rect.normalized() & bounds);
    if (mask.IsValid()) mask.Fill(255);
    return mask;
}

CMaskBitmap EllipseMask(const QRect& wanted, const QRect& bounds) {
    const QRect rect = wanted.normalized();
    CMaskBitmap mask(rect & bounds);
    if (!mask.IsValid()) return mask;
    const QRect place = mask.GetRect();
    const double rx = rect.width() / 2.0, ry = rect.height() / 2.0;
    const double cx = rect.left() + rx, cy = rect.top() + ry;
    mask.Detach();
    ForEachRow(place.height(), [&](int row) {
        const double v = (place.top() + row + 0.5 - cy) / ry;
        if (v * v > 1) return;
        const double half = rx * std::sqrt(1 - v * v);
        // Pixel x has its centre at x + 0.5, and both ends count. In a 4 x 4 ellipse at (0,0), row
        // 0 has v = -0.75 and half = 1.32, so first = 1, end = 3 and pixels 1 and 2 are filled.
        const int first = std::max(place.left(), static_cast<int>(std::ceil(cx - half - 0.5)));
        const int end =
            std::min(place.left() + place.width(), static_cast<int>(std::floor(cx + half - 0.5)) + 1);
        if (end > first) std::memset(mask.GetRow(row) + first - place.left(), 255, end - first);
    });
    return mask;
}

CMaskBitmap PolygonMask(const std::vector<QPoint>& points, const QRect& bounds, Qt::FillRule rule) {
    CMaskBitmap mask;
    if (points.size() < 3) return mask;
    int left = points[0].x(), right = left, top = points[0].y(), bottom = top;
    for (const QPoint& p : points) {
        left = std::min(left, p.x());
        right = std::max(right, p.x());
        top = std::min(top, p.y());
        bottom = std::max(bottom, p.y());
    }
    if (!mask.CreateBlank(QRect(left, top, right - left, bottom - top) & bounds)) return mask;
    const QRect place = mask.GetRect();

    struct Crossing {
        double x;
        int turn;
    };
    // Each edge is entered into the rows whose centre line it crosses, so that a row looks at its own alone.
    std::vector<std::vector<Crossing>> rows(place.height());
    for (size_t i = 0; i < points.size(); ++i) {
        QPoint a = points[i], b = points[(i + 1) % points.size()];
        // A level edge crosses no centre line, and its slope would divide by zero.
        if (a.y() == b.y()) continue;
        const int turn = a.y() < b.y() ? 1 : -1;
        if (turn < 0) std::swap(a, b);
        // Corners lie between centre lines, so an edge crosses rows a.y to b.y - 1. From (0,0) to
        // (4,2) the slope is 2: row 0 gets x = 1, row 1 gets x = 3.
        const int first = std::max(a.y(), place.top());
        const int end = std::min(b.y(), place.top() + place.height());
        const double slope = static_cast<double>(b.x() - a.x()) / (b.y() - a.y());
        for (int y = first; y < end; ++y)
            rows[y - place.top()].push_back({a.x() + slope * (y + 0.5 - a.y()), turn});
    }
    mask.Detach();
    ForEachRow(place.height(), [&](int row) {
        auto& crossings = rows[row];
        std::sort(crossings.begin(), crossings.end(), [](auto& a, auto& b) { return a.x < b.x; });
        int winding = 0;
        for (size_t i = 0; i + 1 < crossings.size(); ++i) {
            // The count for the span that starts here. Where two loops of one direction overlap it
            // is 2: filled by the winding rule, a hole by the odd-even one.
            winding += rule == Qt::WindingFill ? crossings[i].turn : 1;
            if (rule == Qt::WindingFill ? winding == 0 : winding % 2 == 0) continue;
            // Rounding both ends up leaves out a centre right on the later crossing, so touching
            // spans share no pixel: crossings at 0.5 and 2.5 fill pixels 0 and 1.
            const int first = std::max(place.left(), static_cast<int>(std::ceil(crossings[i].x - 0.5)));
            const int end =
                std::min(place.left() + place.width(), static_cast<int>(std::ceil(crossings[i + 1].x - 0.5)));
            if (end > first) std::memset(mask.GetRow(row) + first - place.left(), 255, end - first);
        }
    });
    return mask;
}

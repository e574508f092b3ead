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
        const int first = std::max(place.left(), static_cast<int>(std::ceil(cx - half - 0.5)));
        const int end =
            std::min(place.left() + place.width(), static_cast<int>(std::floor(cx + half - 0.5)) + 1);
        if (end > first) std::memset(mask.GetRow(row) + first - place.left(), 255, end - first);
    });
    return mask;
}

std::vector<QPoint> EllipseOutline(QPoint centre, int rx, int ry, double rotation, double start, double end) {
    constexpr double kDegree = 0.0174533, kTurn = 6.28319;
    const double turned = rotation * kDegree, first = start * kDegree;
    double last = end * kDegree;
    if (last < first) last += kTurn;
    const double r = std::max(rx, ry);
    const double unit = r < 5.08 ? 0.015 : r < 7.62 ? 0.06 : r < 25.4 ? 0.075 : 0.15;
    const double step = r > 0 ? unit * 25.4 / r : kTurn;
    int count = static_cast<int>((last - first) / step + 0.5);
    if (count == 0) count = static_cast<int>(kTurn / step + 0.5);
    std::vector<QPoint> points;
    points.reserve(count + 1);
    const double sine = std::sin(turned), cosine = std::cos(turned);
    for (int i = 1; i <= count + 1; ++i) {
        const double x = rx * std::cos(first + i * step), y = ry * std::sin(first + i * step);
        points.emplace_back(static_cast<int>(centre.x() + x * cosine - y * sine),
                            static_cast<int>(centre.y() + x * sine + y * cosine));
    }
    return points;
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
        if (a.y() == b.y()) continue;
        const int turn = a.y() < b.y() ? 1 : -1;
        if (turn < 0) std::swap(a, b);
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
            winding += rule == Qt::WindingFill ? crossings[i].turn : 1;
            if (rule == Qt::WindingFill ? winding == 0 : winding % 2 == 0) continue;
            const int first = std::max(place.left(), static_cast<int>(std::ceil(crossings[i].x - 0.5)));
            const int end =
                std::min(place.left() + place.width(), static_cast<int>(std::ceil(crossings[i + 1].x - 0.5)));
            if (end > first) std::memset(mask.GetRow(row) + first - place.left(), 255, end - first);
        }
    });
    return mask;
}

#include "core/select/quick_select.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <vector>

#include "core/base/geometry.h"
#include "core/base/ray_fan.h"
#include "core/color/color_match.h"
#include "core/picture/picture.h"
#include "core/select/shapes.h"

namespace {

constexpr int kStrokeRadius = 20;
constexpr int kDiscRadius = 10;
constexpr int kNoise = 22;  // colours that differ by no more count as one

// A window of `radius` around a point, cut off at the sides of the layer; the shapes sit in its middle.
QRect Window(QPoint centre, int radius, const QRect& layer) {
    const QPoint first(std::max(0, centre.x() - radius), std::max(0, centre.y() - radius));
    const QPoint last(std::min(layer.right(), centre.x() + radius),
                      std::min(layer.bottom(), centre.y() + radius));
    return QRect(first, QSize(last.x() - first.x(), last.y() - first.y()));
}

QPoint Middle(const QRect& rect) {
    return rect.topLeft() + QPoint(rect.width() / 2, rect.height() / 2);
}

// An empty place counts as black here, but always as more than noise: else the edge of what is there would
// beat every edge inside it.
int EdgeStep(QRgb a, QRgb b) {
    const int step = PixelStep(a, b);
    return step > 255 ? std::max(ColorStep(qAlpha(a) ? a : 0, qAlpha(b) ? b : 0), kNoise + 1) : step;
}

// The outline of a dab, each point moved to the strongest colour step on the way to it: to where that begins,
// not to the noise behind it.
std::vector<QPoint> DabOutline(const QImage& layer, QPoint centre, int radius) {
    const ConstRows colors = ReadRows(layer);
    const QRgb color = colors[centre.y()][centre.x()];
    const QRect window = Window(centre, radius, layer.rect());
    const QPoint middle = Middle(window);
    std::vector<QPoint> points = EllipseOutline(middle, window.width() / 2, window.height() / 2);
    for (QPoint& point : points) {
        int strongest = 0;
        ForEachStep(Walk(middle, point), WalkEnd::Included, [&](QPoint p, int) {
            const int step = EdgeStep(colors[p.y()][p.x()], color);
            if (step > strongest + kNoise) {
                strongest = step;
                point = p;
            }
        });
    }
    return points;
}

QPoint BezierPoint(const std::vector<QPoint>& points, double t) {
    std::vector<QPointF> level(points.begin(), points.end());
    for (size_t count = level.size() - 1; count > 0; --count)
        for (size_t i = 0; i < count; ++i) level[i] += t * (level[i + 1] - level[i]);
    return QPoint(static_cast<int>(level[0].x() + 0.5), static_cast<int>(level[0].y() + 0.5));
}

// Moves each point of an outline outward to where the colour changes, and smooths the result.
void GrowOutline(std::vector<QPoint>& points, const QImage& layer, QRgb color) {
    const ConstRows colors = ReadRows(layer);
    QRect box;
    for (const QPoint& p : points) box |= QRect(p, QSize(1, 1));
    const QPoint middle = Middle(box.adjusted(0, 0, -1, -1));
    const double far = std::max(layer.width(), layer.height());
    for (QPoint& point : points) {
        const QPointF away = point - middle;
        const double length = PointDistanceExact(point, middle);
        if (length == 0) continue;
        const Walk ray(point, point + (away * (far / length)).toPoint());
        for (int step = 0; step <= ray.Length(); ++step) {
            const QPoint at = ray[step];
            if (!colors.Contains(at.x(), at.y()) || !IsPixelSimilar(colors[at.y()][at.x()], color, kNoise))
                break;
            point = at;
        }
    }
    for (size_t i = 0; i < points.size(); ++i)
        points[i] = BezierPoint(points, static_cast<double>(i) / points.size());
}

void Lay(CObjSelect& selection, const CMaskBitmap& paint, Combine mode) {
    if (mode == Combine::Subtract)
        selection.SubtractMask(paint);
    else
        selection.CombineWith(paint, Combine::Add);
}

}  // namespace

void SelectBrushDab(CObjSelect& selection, const QImage& layer, QPoint centre, int radius, Combine mode) {
    if (layer.rect().contains(centre))
        Lay(selection, PolygonMask(DabOutline(layer, centre, radius), layer.rect()), mode);
}

void SelectBrushStroke(CObjSelect& selection, const QImage& layer, QPoint from, QPoint to, Combine mode) {
    const QRect whole = layer.rect();
    CMaskBitmap paint;
    const QPoint way = to - from;
    const int length = std::abs(way.x()) + std::abs(way.y());
    for (int k = 0; k < length / 10; ++k) {
        const QPoint at = from + QPoint(static_cast<int>(10.0 * k * way.x() / length),
                                        static_cast<int>(10.0 * k * way.y() / length));
        if (!whole.contains(at)) continue;
        const QPoint middle = Middle(Window(at, kStrokeRadius, whole));
        paint.Unite(EllipseMask(
            QRect(middle.x() - kDiscRadius, middle.y() - kDiscRadius, 2 * kDiscRadius, 2 * kDiscRadius),
            whole));
    }
    if (whole.contains(to)) {
        std::vector<QPoint> outline = DabOutline(layer, to, kStrokeRadius);
        paint.Unite(PolygonMask(outline, whole));
        GrowOutline(outline, layer, ReadRows(layer)[to.y()][to.x()]);
        paint.Unite(PolygonMask(outline, whole));
    }
    Lay(selection, paint, mode);
}

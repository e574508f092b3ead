#include "core/brush/brush_tip.h"

#include <algorithm>
#include <cmath>

#include "core/base/random.h"
#include "core/brush/brush_texture.h"
#include "core/image/load_picture.h"
#include "core/image/picture.h"
#include "core/select/shapes.h"

namespace {

constexpr double kDegree = 0.0174533;
constexpr double kTurn = 6.28319;

// The file's picture, scaled; a white square without one (the ellipse makes it a disc).
QImage ScaledTip(const BrushSettings& settings, TipSources& sources, int side) {
    if (sources.tipPath != settings.tipPath || sources.tip.isNull()) {
        sources.tipPath = settings.tipPath;
        sources.tip = QImage();
        if (!settings.tipPath.isEmpty())
            if (auto loaded = LoadPicture(settings.tipPath)) sources.tip = loaded->picture;
    }
    if (sources.tip.isNull()) return NewPicture(side, side, 0xffffffff);
    return ToPicture(sources.tip.scaled(side, side, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
}

}  // namespace

std::vector<QPoint> EllipseOutline(QPoint center, int rx, int ry, double rotation, double start, double end) {
    const double p = rotation * kDegree, a = start * kDegree;
    double b = end * kDegree;
    const double r = std::max(rx, ry);
    const double unit = r < 5.08 ? 0.015 : r < 7.62 ? 0.06 : r < 25.4 ? 0.075 : 0.15;
    const double step = r > 0 ? unit * 25.4 / r : kTurn;
    if (b < a) b += kTurn;
    int count = static_cast<int>((b - a) / step + 0.5);
    if (count == 0) count = static_cast<int>(kTurn / step + 0.5);
    std::vector<QPoint> points;
    points.reserve(count + 1);
    double t = a;
    for (int i = 0; i <= count; ++i) {
        t += step;
        points.emplace_back(
            static_cast<int>(center.x() + rx * std::cos(t) * std::cos(p) - ry * std::sin(t) * std::sin(p)),
            static_cast<int>(center.y() + rx * std::cos(t) * std::sin(p) + ry * std::sin(t) * std::cos(p)));
    }
    return points;
}

QImage BuildBrushTip(const BrushSettings& settings, TipSources& sources, Random& random) {
    // Sizes 1 to 4 are as large as they say; from 5 on a tip is one pixel smaller than its size.
    const int side = settings.size < 5 ? std::max(1, settings.size) : settings.size - 1;
    QImage tip = ScaledTip(settings, sources, side);
    if (tip.isNull()) return tip;
    ShapeTip(tip, settings, random);
    TextureTip(tip, settings, sources, random);
    if (side < 5) return tip;  // too small for an ellipse: the square is the dot

    // The outline is written for rows that count upwards, and so is the angle.
    const QPoint center(side / 2, side / 2);
    const auto outline = EllipseOutline(center, side / 2, static_cast<int>((side / 2) * settings.roundness / 100.0),
                                        settings.angle);
    const CMaskBitmap inside = PolygonMask(outline, QRect(0, 0, side, side));
    const Rows rows = WriteRows(tip).FromBottom();
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            if (inside.ValueAt(x, y) == 0) rows[y][x] = 0;
    return tip;
}

#include "core/brush/brush_tip.h"

#include <algorithm>
#include <cmath>

#include "core/base/random.h"
#include "core/base/ray_fan.h"
#include "core/brush/brush_texture.h"
#include "core/file/load_picture.h"
#include "core/picture/picture.h"
#include "core/select/shapes.h"

namespace {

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
    const auto outline = EllipseOutline(
        center, side / 2, static_cast<int>((side / 2) * settings.roundness / 100.0), settings.angle);
    const CMaskBitmap inside = PolygonMask(outline, QRect(0, 0, side, side));
    const Rows rows = WriteRows(tip).FromBottom();
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            if (inside.ValueAt(x, y) == 0) rows[y][x] = 0;
    return tip;
}

#include "core/brush/brush_tip.h"

#include <QtMath>
#include <algorithm>
#include <cmath>

#include "core/base/random.h"
#include "core/base/ray_fan.h"
#include "core/brush/brush_texture.h"
#include "core/file/load_picture.h"
#include "core/picture/picture.h"
#include "core/picture/pixel_pass.h"

namespace {

// The file's picture, scaled; a white square without one (the ellipse makes it a disc). Of a picture in one
// pixel or four only its mean is left, which hardly paints: one is white, and each of four at least half.
QImage ScaledTip(const BrushSettings& settings, TipSources& sources, int side) {
    if (sources.tipPath != settings.tipPath || sources.tip.isNull()) {
        sources.tipPath = settings.tipPath;
        sources.tip = QImage();
        if (!settings.tipPath.isEmpty())
            if (auto loaded = LoadPicture(settings.tipPath)) sources.tip = loaded->picture;
    }
    // An ellipse leaves one of the four.
    const bool isDot = side == 1 || (side == 2 && settings.roundness < 100);
    if (sources.tip.isNull() || isDot) return NewPicture(side, side, 0xffffffff);
    QImage tip = ToPicture(sources.tip.scaled(side, side, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    if (side == 2)
        ChangePixels(tip, [](QRgb pixel) {
            const int level = std::max(128, MeanGrey(pixel));
            return qRgb(level, level, level);
        });
    return tip;
}

// The ellipse lies around the middle pixel and is at least one pixel thick, so that a larger tip holds every
// smaller one.
void CutToEllipse(QImage& tip, int roundness, int angle) {
    const int middle = tip.width() / 2;
    const double length = std::max<double>(middle, std::min(tip.width() / 2.0, 2.5));
    const double breadth = std::max(0.55, length * roundness / 100);
    const double sine = std::sin(qDegreesToRadians(angle)), cosine = std::cos(qDegreesToRadians(angle));
    const Rows rows = WriteRows(tip);
    for (int y = 0; y < tip.height(); ++y)
        for (int x = 0; x < tip.width(); ++x) {
            const int right = x - middle, up = middle - y;
            const double along = (right * cosine + up * sine) / length;
            const double across = (up * cosine - right * sine) / breadth;
            if (along * along + across * across > 1 - 1e-9) rows[y][x] = 0;
        }
}

// A thin cut may miss all that a tip's picture shows.
void KeepADot(QImage& tip) {
    const Rows rows = WriteRows(tip);
    for (int y = 0; y < tip.height(); ++y)
        if (std::any_of(rows[y], rows[y] + tip.width(), [](QRgb level) { return level & 0xffffff; })) return;
    rows[tip.height() / 2][tip.width() / 2] = 0xffffffff;
}

}  // namespace

QImage BuildBrushTip(const BrushSettings& settings, TipSources& sources, Random& random) {
    // Sizes 1 to 4 are as large as they say; from 5 on a tip is one pixel smaller than its size.
    const int side = settings.size < 5 ? std::max(1, settings.size) : settings.size - 1;
    QImage tip = ScaledTip(settings, sources, side);
    if (tip.isNull()) return tip;
    ShapeTip(tip, settings, random);
    TextureTip(tip, settings, sources, random);
    // A tip that is too small for a circle is a square dot.
    if (side >= 5 || settings.roundness < 100) CutToEllipse(tip, settings.roundness, settings.angle);
    KeepADot(tip);
    return tip;
}

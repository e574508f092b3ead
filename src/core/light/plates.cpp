// Turned rectangles whose strength falls from the centre to the edges.

#include <QtMath>

#include "core/base/geometry.h"
#include "core/light/renderers.h"

namespace {

// Turns the plate against the clock around the centre. `fall(along, across)` says how much of the strength is
// lost at a place; all three are 0 at the centre and 1 at the edge. Transparent pixels stay as they are.
template <class Fall>
void PaintPlate(LightCanvas& canvas, QSize size, int degrees, QRgb color, int brightness, const Fall& fall) {
    // A plate of one pixel across still has to meet a pixel in every column.
    const double halfLength = std::max(1.0, size.width() / 2.0),
                 halfHeight = std::max(1.0, size.height() / 2.0);
    const double cosine = std::cos(qDegreesToRadians(degrees)), sine = std::sin(qDegreesToRadians(degrees));
    const QPoint reach(qCeil(halfLength * std::abs(cosine) + halfHeight * std::abs(sine)),
                       qCeil(halfLength * std::abs(sine) + halfHeight * std::abs(cosine)));
    const QRect box =
        QRect(canvas.centre - reach, canvas.centre + reach) & QRect(0, 0, canvas.Width(), canvas.Height());
    const int peak = Share(255, brightness);
    ForEachRow(box.height(), [&](int index) {
        QRgb* row = canvas.rows[box.top() + index];
        const int dy = box.top() + index - canvas.centre.y();
        for (int x = box.left(); x <= box.right(); ++x) {
            const int dx = x - canvas.centre.x();
            const double along = std::abs(dx * cosine + dy * sine) / halfLength;
            const double across = std::abs(dy * cosine - dx * sine) / halfHeight;
            if (along >= 1 || across >= 1 || qAlpha(row[x]) == 0) continue;
            row[x] = Lit(row[x], {color, Share(peak, static_cast<int>(255 * (1 - fall(along, across))))});
        }
    });
}

}  // namespace

Status RenderStripe(LightCanvas& canvas, const LightComponentSettings& light) {
    const auto [brightness, length, thickness, angle] = light.Numbers<4>();
    const QSize size(Share(std::max(canvas.Width(), canvas.Height()), length), Share(40, thickness));
    PaintPlate(canvas, size, Share(360, angle), light.Color(), brightness,
               [](double along, double across) { return std::max(along, across); });
    return {};
}

Status RenderStarShield(LightCanvas& canvas, const LightComponentSettings& light) {
    constexpr int kBrightness = 100;
    const int scale = light.Numbers<1>().front(), divisor = light.Stretched() ? 1 : 2;
    const QSize size(Share(canvas.Width() / divisor, scale), Share(canvas.Height() / divisor, scale));
    const int angle = static_cast<int>(GetAngle(canvas.centre, QPoint(size.width() / 2, size.height() / 2)));
    // The long sides fall from a spine, the middle third of the axis; the ends fall from the centre.
    PaintPlate(canvas, size, angle, light.Color(), kBrightness, [&](double along, double across) {
        const double pixelsBeyond = (along - (1 + 2 * across) / 3) * size.width() / 2;
        return across + (along - across) * std::clamp(pixelsBeyond + 0.5, 0.0, 1.0);
    });
    return {};
}

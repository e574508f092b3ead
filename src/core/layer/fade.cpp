/*
 * Thins pictures out by scaling the alpha of their pixels with their position. A position becomes
 * a share of the way, either along an angle (Slope) or outwards from the middle (FromMiddle), and
 * Thinned applies the resulting factor. ApplyFade changes the picture itself, while ApplyPasteIn
 * thins the pasted rows as LayRows asks for them, so `pasted` stays unchanged.
 */
#include "core/layer/fade.h"

#include <QtMath>
#include <algorithm>
#include <cmath>

#include "core/layer/lay_rows.h"
#include "core/select/masked.h"

namespace {

// How far along a direction a pixel of a box lies: 0 in its first corner, 1 in its last.
class Slope {
  public:
    // The half pixel turns the centre of the area into pixel indices: a box of 10 columns from 0
    // has its middle at 4.5, not 5.
    Slope(const QRect& box, int angle) : m_middle(QRectF(box).center() - QPointF(0.5, 0.5)) {
        const QPointF way(std::sin(qDegreesToRadians(angle)), -std::cos(qDegreesToRadians(angle)));
        // Divides by the length of the box along the direction. At 90° and 11 columns a step is 1
        // / 10, so column 0 gets 0 and column 10 gets 1. The least divisor of 1 covers a box of a
        // single pixel.
        m_step = way / std::max(1.0, std::abs(way.x()) * (box.width() - 1) +
                                         std::abs(way.y()) * (box.height() - 1));
    }
    double At(int x, int y) const { return 0.5 + QPointF::dotProduct(QPointF(x, y) - m_middle, m_step); }

  private:
    QPointF m_middle;
    QPointF m_step;
};

// 0 in the middle of a box, 1 on the ellipse that touches its sides.
double FromMiddle(const QRectF& box, int x, int y) {
    // Measured from the pixel's centre and in parts of the box, so dx and dy stay within ±0.5. In
    // the corners the result goes past 1, to about 1.41.
    const double dx = (x + 0.5 - box.center().x()) / box.width(),
                 dy = (y + 0.5 - box.center().y()) / box.height();
    return 2 * std::sqrt(dx * dx + dy * dy);
}

QRgb Thinned(QRgb color, double share) {
    return WithAlpha(color, ClampToByte(qAlpha(color) * share + 0.5));
}

}  // namespace

void ApplyFade(QImage& picture, const CObjSelect& selection, int angle, int start, int end) {
    const Rows rows = WriteRows(picture);
    const QRect box = SelectedArea(picture, selection);
    const Slope slope(box, angle);
    const SelectionGate gate(selection);
    // From 80 to 30 percent, 0.2 of the alpha is lost at the start and 0.2 + 0.5 = 0.7 at the end.
    // The mask scales this loss, so a half selected pixel loses half as much.
    const double lostAtStart = 1 - start / 100.0, lostOnTheWay = (start - end) / 100.0;
    ForEachRow(box.height(), [&](int row) {
        const int y = box.top() + row;
        QRgb* pixels = rows[y];
        for (int x = box.left(); x <= box.right(); ++x) {
            const double lost = lostAtStart + lostOnTheWay * slope.At(x, y);
            pixels[x] = Thinned(pixels[x], 1 - lost * MaskWeight(gate.MaskAt(x, y)) * (1.0 / 255));
        }
    });
}

void ApplyPasteIn(QImage& picture, const CObjSelect& selection, const QImage& pasted, const PasteIn& how) {
    const QRect box = SelectedArea(picture, selection);
    // Negative when the pasted picture is larger than the box; it then starts outside, and `area`
    // cuts it to the part that shows. The falloff is measured over that part.
    const QSize spare = box.size() - pasted.size();
    const QPoint place = box.topLeft() + QPoint(spare.width() / 2, spare.height() / 2);
    const QRect area = box & QRect(place, pasted.size());
    const RowSource whole = PictureRows(pasted, place);
    const Slope slope(area, how.angle);
    // With a width of 50 the factor is 2: up to way 0.5 the picture keeps its alpha, at 0.75 half
    // of it, at 1 nothing. A width of 0 counts as 1 to avoid dividing by zero.
    const double steepness = 100.0 / std::max(1, how.width);
    const auto thinning = [&](int left, int y, int count, QRgb* colors) {
        whole(left, y, count, colors);
        if (how.falloff == PasteIn::None) return;
        for (int i = 0; i < count; ++i) {
            const int x = left + i;
            const double way = how.falloff == PasteIn::FromMiddle ? FromMiddle(area, x, y) : slope.At(x, y);
            colors[i] = Thinned(colors[i], std::min(1.0, (1 - way) * steepness));
        }
    };
    LayRows(picture, area, selection, {.mode = how.mode, .opacity = PercentToByte(how.opacity)}, thinning);
}

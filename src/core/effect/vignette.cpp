/*
 * Changes the tone of a picture and lightens what lies outside an ellipse. DrawVignette turns the
 * relative settings into an ellipse in pixels and stops if that has no area. Then three passes
 * work in place, each on the result of the one before: the levels, the move away from the mean,
 * and the light, which grows with the distance that EllipseDistance measures. Each pass returns
 * early at its neutral setting.
 */
#include "core/effect/vignette.h"

#include <algorithm>
#include <cmath>

#include "core/base/geometry.h"
#include "core/picture/pixel_pass.h"
#include "core/transform/radial_warp.h"

namespace {

// How far points lie from an ellipse.
class EllipseDistance {
  public:
    // Both half axes must be above 0, since coordinates are divided by them; DrawVignette turns
    // back before that.
    explicit EllipseDistance(const VignetteEllipse& ellipse)
        : m_centre(ellipse.centre),
          m_a(ellipse.halfAxes.width()),
          m_b(ellipse.halfAxes.height()),
          m_cosine(std::cos(DegToRad(ellipse.degrees))),
          m_sine(std::sin(DegToRad(ellipse.degrees))) {}

    // 0 inside.
    double Outside(QPointF point) const {
        const QPointF p = Folded(point);
        // Divided by the half axes, the ellipse becomes the unit circle, so a length above 1 is
        // outside.
        return PointDistanceExact({p.x() / m_a, p.y() / m_b}, {}) > 1 ? FromOutline(point) : 0;
    }

    // Begins where the way to the centre crosses the outline, and moves along the circle that fits the
    // ellipse there; a few such steps come close enough to the nearest point.
    double FromOutline(QPointF point) const {
        const QPointF p = Folded(point);
        QPointF unit = Unit({p.x() / m_a, p.y() / m_b});
        const double spread = m_a * m_a - m_b * m_b;
        for (int step = 0; step < 2; ++step) {
            // The pivot is the centre of curvature at the present point. For a circle the spread
            // is 0, the pivot is the centre, and the first step is already exact.
            const QPointF pivot(spread / m_a * unit.x() * unit.x() * unit.x(),
                                -spread / m_b * unit.y() * unit.y() * unit.y());
            const QPointF next = pivot + Unit(p - pivot) * PointDistanceExact(OnOutline(unit), pivot);
            // A step may overshoot an axis; the clamp keeps the point in the quarter that Folded
            // chose.
            unit = Unit({std::clamp(next.x() / m_a, 0.0, 1.0), std::clamp(next.y() / m_b, 0.0, 1.0)});
        }
        return PointDistanceExact(p, OnOutline(unit));
    }

  private:
    static QPointF Unit(QPointF vector) {
        const double length = PointDistanceExact(vector, {});
        // The centre itself has no direction; any unit vector avoids the division by zero.
        return length > 0 ? vector * (1 / length) : QPointF(1, 0);
    }
    QPointF OnOutline(QPointF unit) const { return {m_a * unit.x(), m_b * unit.y()}; }
    // Along the axes of the ellipse, and mirrored into its first quarter.
    QPointF Folded(QPointF point) const {
        const QPointF d = point - m_centre;
        // Rows grow downwards, so these signs turn the ellipse against the clock. Mirrored points
        // are equally far from the outline, which is why one quarter is enough.
        return {std::abs(d.x() * m_cosine - d.y() * m_sine), std::abs(d.x() * m_sine + d.y() * m_cosine)};
    }

    QPointF m_centre;
    double m_a, m_b, m_cosine, m_sine;
};

void ApplyLevels(QImage& picture, const Vignette& vignette) {
    const int white = vignette.white * 255 / 200, black = vignette.black * 255 / 200;
    if (white == 255 && black == 0) return;
    ApplyTables(picture, ChannelTables(TableOf([=](int c) {
                    // With black at 50 and white at 150, 100 gives 50 / 100 * 255 + 0.5 = 128.
                    // Equal ends would divide by zero; a white below black inverts the tones.
                    return white == black ? 0 : static_cast<double>(c - black) / (white - black) * 255 + 0.5;
                })));
}

void Unwhiten(QImage& picture, int amount) {
    if (amount == 0) return;
    const int darkening = std::min(amount, 100);  // it sets in by degrees
    ChangePixels(picture, [=](QRgb color) {
        const int mean = MeanGrey(color);
        // c + (c - mean) · amount / 100 - mean / 6 · darkening / 100
        const auto moved = [=](int c) {
            // For c = 200, a mean of 120 and an amount of 50: (120000 + 24000 - 6000) / 600 = 230.
            return ClampToByte((600 * c + 6 * (c - mean) * amount - mean * darkening) / 600);
        };
        return qRgba(moved(qRed(color)), moved(qGreen(color)), moved(qBlue(color)), qAlpha(color));
    });
}

QRgb ScaledByPercent(QRgb color, int percent) {
    // 150 per cent is a factor of 192: 100 becomes 150, and 200 stops at 255.
    const auto lit = [factor = percent * 128 / 100](int c) { return std::min(255, c * factor / 128); };
    return qRgba(lit(qRed(color)), lit(qGreen(color)), lit(qBlue(color)), qAlpha(color));
}

void LightenOutside(QImage& picture, const VignetteEllipse& ellipse, int gain) {
    if (gain == 0 || picture.isNull()) return;
    const EllipseDistance distance(ellipse);
    const QPointF corner(0, picture.height()), middle(picture.width() / 2.0, picture.height() / 2.0);
    // At this distance a gain of 100 doubles the light, wherever the ellipse lies.
    const EllipseDistance centred({middle, ellipse.halfAxes, 0});
    // The share of the way to the middle keeps the reach above 0 even if the outline runs through
    // the corner.
    const double reach = (centred.FromOutline(corner) + PointDistanceExact(corner, middle) / 4) / 2;
    const double perPixel = gain / reach;
    const Rows rows = WriteRows(picture);
    // The distance changes slowly: on large pictures it is measured only every few pixels.
    const int stride = std::max(1, std::min(rows.Width(), rows.Height()) / 500);
    ForEachRow(rows.Height(), [&](int y) {
        double here = distance.Outside({0.5, y + 0.5});
        for (int first = 0; first < rows.Width(); first += stride) {
            // The end of one span is the start of the next, so the light runs on without a jump
            // and no point is measured twice.
            const double next = distance.Outside({first + stride + 0.5, y + 0.5}),
                         slope = (next - here) / stride;
            for (int x = first; x < std::min(rows.Width(), first + stride); ++x)
                rows[y][x] = ScaledByPercent(rows[y][x],
                                             100 + static_cast<int>((here + slope * (x - first)) * perPixel));
            here = next;
        }
    });
}

}  // namespace

VignetteEllipse BuildVignetteEllipse(const Vignette& vignette, const QSize& picture) {
    const double width = picture.width(), height = picture.height();
    // With a picture 800 wide, a width of 100 gives a half axis of 200. The height is subtracted
    // from because rows count from the top.
    return {{width * vignette.across / 200, height - height * vignette.up / 200},
            {width * vignette.width / 400, height * vignette.height / 400},
            (vignette.tilt - 100) * 11.0};
}

void DrawVignette(QImage& picture, const Vignette& vignette) {
    const VignetteEllipse ellipse = BuildVignetteEllipse(vignette, picture.size());
    if (ellipse.halfAxes.isEmpty()) return;
    ApplyLevels(picture, vignette);
    Unwhiten(picture, vignette.unwhiten);
    LightenOutside(picture, ellipse, vignette.gain);
}

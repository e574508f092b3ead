/*
 * Colours the selected pixels from a table of shades, by their place in a gradient shaped as a
 * box, circle or flower. Unreversed, the box counts from the centre outwards, the other two from a
 * circle about the box's middle inwards. Places may fall outside 0 … 1 and are clamped only when
 * the shade is looked up. Only the size of the selection's box enters the shapes, not its
 * position.
 */
#include "core/style/gradient_overlay.h"

#include <cmath>

#include "core/base/geometry.h"

// Lengths along rays count |dx| + |dy|, which is what gives the flower its four leaves.
namespace {

constexpr int kShades = 4096;
constexpr int kLead = 10;  // steps from the circle before the gradient begins

// Where the pixels of a box lie in the gradient, 0 … 1.
class GradientShapes {
  public:
    GradientShapes(const QSize& box, const GradientOverlay& overlay)
        : m_box(box),
          m_centre(box.width() * overlay.centreX / 100, box.height() * overlay.centreY / 100),
          m_diagonal(std::max(2, PointDistance({}, QPoint(box.width(), box.height())))),
          m_reverse(overlay.reverse) {}

    double InBox(int x, int y) const {
        const auto share = [](int at, int centre, int side) {
            // With the centre at 100 in a width of 200, x = 50 and x = 150 both give 0.5. A centre
            // at 100 per cent equals `side`, but pixels of the box are then below it and the
            // second division isn't reached.
            return at < centre ? double(centre - at) / centre : double(at - centre) / (side - centre);
        };
        const double place =
            std::max(share(x, m_centre.x(), m_box.width()), share(y, m_centre.y(), m_box.height()));
        return m_reverse ? 1 - place : place;
    }

    // Each ray spreads the whole gradient over its length.
    double InCircle(int x, int y) const {
        const double length = RayLength(x, y);
        return IndexOn(length, x, y) / length;
    }

    // All rays go through the gradient at one pace.
    double InFlower(int x, int y) const {
        const double length = RayLength(x, y);
        // A step is worth the same on each ray. With m_diagonal 200 and the centre in the middle,
        // a pixel 50 to the right has length 100 and index 40: 0.2 here, 0.4 in InCircle. One at
        // (30,40) from the centre, just as far, has length 140 and index 60: 0.3.
        return std::min(IndexOn(length, x, y), length - 1) / m_diagonal;
    }

  private:
    int StepsToCentre(int x, int y) const { return (QPoint(x, y) - m_centre).manhattanLength(); }

    // Of the ray from the circle through a pixel to the centre.
    double RayLength(int x, int y) const {
        // At least 1, as m_diagonal is at least 2; InCircle divides by this at the centre.
        const double radius = m_diagonal / 2;
        const QPointF way = QPoint(x, y) - m_centre;
        const QPointF off = m_centre - QPoint(m_box.width() / 2, m_box.height() / 2);
        const double square = QPointF::dotProduct(way, way), along = QPointF::dotProduct(way, off);
        if (square == 0) return radius;
        // From |off + t * way| = radius, solved for the t that stretches the pixel's offset out to
        // the circle. A centre outside the circle can make the root negative, so it is held at 0
        // below.
        const double root = along * along + square * (radius * radius - QPointF::dotProduct(off, off));
        // The factor is at least 1, so a pixel beyond the circle ends its own ray.
        return StepsToCentre(x, y) * std::max(1.0, (std::sqrt(std::max(root, 0.0)) - along) / square);
    }

    double IndexOn(double length, int x, int y) const {
        const int left = StepsToCentre(x, y);
        // Unreversed, the first ten steps from the circle fall below 0 and take the first shade;
        // reversed, the centre itself starts at 10.
        return m_reverse ? left + kLead : length - left - kLead;
    }

    const QSize m_box;
    const QPoint m_centre;
    const int m_diagonal;
    const bool m_reverse;
};

std::vector<QRgb> TintedShades(const GradientOverlay& overlay) {
    std::vector<QRgb> shades = overlay.gradient.BuildColourTable(kShades);
    for (QRgb& shade : shades) {
        if (overlay.baseColorSet)
            shade = MixColors(shade, overlay.baseColor, PercentToByteBelowFull(overlay.baseOpacity));
        shade = MixColors(shade, overlay.baseColor, PercentToByte(overlay.baseOpacity));
    }
    return shades;
}

}  // namespace

void RenderGradientOverlay(QImage& picture, const CObjSelect& selection, const GradientOverlay& overlay,
                           const Random& random) {
    const GradientShapes shapes(selection.GetRect().size(), overlay);
    const std::vector<QRgb> shades = TintedShades(overlay);
    const auto shadeAt = [&](double place) {
        // A place of 0.4 gives shade 1638; a place of 1 would be 4096, one past the end, without
        // the clamp.
        return shades[static_cast<int>(std::clamp(place * kShades, 0.0, kShades - 1.0))];
    };
    const auto placeOf = [&](int x, int y) {
        if (overlay.shape == GradientOverlay::Box) return shapes.InBox(x, y);
        return overlay.shape == GradientOverlay::Flower ? shapes.InFlower(x, y) : shapes.InCircle(x, y);
    };
    const Blend mode = ModeAt(ModeList::WithDissolve, overlay.mode);
    const int most = PercentToByte(overlay.opacity);
    ForEachMasked(picture, selection, random, [&](QRgb& pixel, int x, int y, int mask, Random& chance) {
        const QRgb color = shadeAt(placeOf(x, y));
        // A cap, not a product: with `most` at 128, a weight of 200 becomes 128 and one of 60
        // stays 60.
        const int weight = std::min(OverlayWeight(mask), most);
        // Dissolve gives a pixel the whole colour or none: a weight of 51 lets about one in five
        // through.
        pixel = mode == Blend::Dissolve
                    ? Tint(Blend::Normal, pixel, color, chance.Below(255) < weight ? 255 : 0)
                    : Tint(mode, pixel, color, weight);
    });
}

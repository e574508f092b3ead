#include "core/style/shadows.h"

#include "core/base/geometry.h"
#include "core/base/ray_fan.h"
#include "core/base/work.h"
#include "core/style/inward_rays.h"

// Distance, decay and size count one more than they read.
namespace {

// Where the dial's 0 sends each shadow, counter-clockwise from the right.
constexpr int kDropDirection = 450;
constexpr int kInnerDirection = 260;

constexpr int kAround = 2;  // pixels to each side of an edge pixel that tell where the inside is

QPoint OffsetOf(const Shadow& shadow, int direction) {
    return PolarToPoint({}, direction - shadow.angle, shadow.distance + 1);
}

int RampOf(const Shadow& shadow, int length) {
    return (shadow.decay + 1) * length / 100;
}

// The ramp of the inner shadow at each pixel of a selection's mask.
class InnerRamps {
  public:
    static constexpr int kNoRay = -1;

    InnerRamps(const CObjSelect& selection, const Shadow& shadow)
        : m_mask(selection.Levels()), m_ramps(Index(0, m_mask.Height()), kNoRay) {
        // A larger copy would reach beyond the far sides of a large selection, and leave them unshaded.
        const int size = std::min(shadow.size + 1, 100);
        const int width = m_mask.Width(), height = m_mask.Height();
        const auto scaled = [size](int length) { return length * size / 100; };
        const QPoint corner = OffsetOf(shadow, kInnerDirection) +
                              QPoint((width - scaled(width)) / 2, (height - scaled(height)) / 2);
        WorkPass pass(static_cast<int>(selection.EdgePixels().size()));
        for (const QPoint& edge : selection.EdgePixels()) {
            AddRay(Walk(corner + QPoint(scaled(edge.x()), scaled(edge.y())), edge), shadow);
            pass.Advance();
        }
    }

    // A pixel that the rays passed on both sides lies in the shadow as well.
    int At(int x, int y) const {
        if (const int own = Met(x, y); own != kNoRay) return own;
        return std::max(std::min(Met(x - 1, y), Met(x + 1, y)), std::min(Met(x, y - 1), Met(x, y + 1)));
    }

  private:
    size_t Index(int x, int y) const { return size_t(y) * m_mask.Width() + x; }
    int Met(int x, int y) const { return m_mask.Contains(x, y) ? m_ramps[Index(x, y)] : kNoRay; }

    int LevelAt(QPoint pixel) const {
        return m_mask.Contains(pixel.x(), pixel.y()) ? m_mask[pixel.y()][pixel.x()] : 0;
    }

    // Points from an edge pixel into the selection, soft edges included. Null in the middle of a thin stroke.
    QPoint InwardsFrom(QPoint edge) const {
        QPoint sum;
        for (int y = edge.y() - kAround; y <= edge.y() + kAround; ++y)
            for (int x = edge.x() - kAround; x <= edge.x() + kAround; ++x)
                if (m_mask.Contains(x, y)) sum += (QPoint(x, y) - edge) * m_mask[y][x];
        return sum;
    }

    // Whether the selection goes on for two pixels ahead of a ray. A quarter is enough, since along a soft
    // edge the levels waver.
    bool GoesOnAhead(const Walk& ray) const {
        const QPoint way = ray.To() - ray.From();
        const QPointF pixel = QPointF(way) / std::max({std::abs(way.x()), std::abs(way.y()), 1});
        return std::min(LevelAt(ray.To() + pixel.toPoint()), LevelAt(ray.To() + (2 * pixel).toPoint())) > 64;
    }

    // From the edge backwards as far as the selection goes: one letter throws no shadow into the next. A
    // ray that comes from outside, or along the edge, would only draw a line there, except in a thin stroke,
    // which has no far side.
    void AddRay(const Walk& ray, const Shadow& shadow) {
        const QPoint inwards = InwardsFrom(ray.To());
        if (!inwards.isNull() && QPoint::dotProduct(ray.To() - ray.From(), inwards) >= 0 && GoesOnAhead(ray))
            return;
        const int ramp = RampOf(shadow, ray.Length());
        for (int step = ray.Length(); step >= 0; --step) {
            const QPoint pixel = ray[step];
            if (LevelAt(pixel) == 0) return;
            qint16& strongest = m_ramps[Index(pixel.x(), pixel.y())];
            strongest = std::max<qint16>(strongest, RampAt(step, ramp, shadow.opacity));
        }
    }

    RowsOf<const uchar> m_mask;
    std::vector<qint16> m_ramps;
};

}  // namespace

void RenderDropShadow(QImage& picture, const Surroundings& around, const CObjSelect& selection,
                      const Shadow& shadow, const Random& random) {
    const InwardRays rays(selection, shadow.size + 1);
    const QPoint offset = OffsetOf(shadow, kDropDirection);
    const Blend mode = ModeAt(ModeList::Pixel, shadow.mode);
    ForEachPixelIn(picture, rays.Box().translated(offset), random,
                   [&](QRgb& pixel, int x, int y, Random& chance) {
                       if (around.IsHidden(pixel, x, y)) return;
                       const RayPlace place = rays.At(x - offset.x(), y - offset.y());
                       if (place.mask == 0) return;
                       const int shaped =
                           shadow.contour(RampAt(place.step, RampOf(shadow, place.length), shadow.opacity));
                       around.Lay(pixel, x, y, mode, shadow.color,
                                  StrengthOf(shaped, shadow.noise, shadow.opacity, place.mask, chance));
                   });
}

void RenderInnerShadow(QImage& picture, const CObjSelect& selection, const Shadow& shadow,
                       const Random& random) {
    const InnerRamps ramps(selection, shadow);
    const Blend mode = ModeAt(ModeList::Pixel, shadow.mode);
    ForEachMasked(picture, selection, random, [&](QRgb& pixel, int x, int y, int mask, Random& chance) {
        const int ramp = ramps.At(x, y);
        if (ramp == InnerRamps::kNoRay) return;
        pixel = Tint(mode, pixel, shadow.color,
                     StrengthOf(shadow.contour.Mirrored(ramp), shadow.noise, shadow.opacity, mask, chance));
    });
}

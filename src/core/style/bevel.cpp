#include "core/style/bevel.h"

#include <cmath>
#include <numbers>
#include <optional>

#include "core/base/geometry.h"
#include "core/color/color_triple.h"
#include "core/effect/pattern_tiles.h"
#include "core/select/edge_distance.h"

namespace {

constexpr int kLeastSide = 10;
constexpr int kSheen = 75;  // how much of the sheen over the whole shape is in each colour
// Brightness from which the highlight's mode counts, and below which the shadow's does. They set in over
// kOnset levels, or they would cut an edge into the face.
constexpr int kHighlightFrom = 170;
constexpr int kSlopeShadowBelow = 130;
constexpr int kFaceShadowBelow = 20;
constexpr int kOnset = 40;
constexpr int kAround = 2;  // pixels to each side that the direction of a slope looks at

// A wide slope looks farther around, or the stairs of the edge would draw streaks across it.
constexpr int kLongestStride = 6;

// Twice the contrast in the upper half of the levels; the lower half is flat.
int Steepened(int level) {
    return std::clamp((2 * level - 255) / 3 * 3 + 128, 128, 255);
}

// The light stands twice as far from the middle as its mark on the dial, at most at the distance of a corner.
QPointF LightOf(QPointF mark) {
    const QPointF middle(0.5, 0.5), away = 2 * (mark - middle);
    const double distance = PointDistanceExact(away, {}), corner = PointDistanceExact(middle, {});
    return middle + (distance > corner ? away * (corner / distance) : away);
}

// The colours of a bevel at full strength. All places are pixels of the layer.
class Relief {
  public:
    Relief(const CObjSelect& selection, const Bevel& bevel, const QImage& texture)
        : m_bevel(bevel),
          m_box(selection.GetRect()),
          m_outer(bevel.style == Bevel::Inner ? 0 : bevel.size / 2.f),
          m_inner(bevel.style == Bevel::Outer ? 0 : bevel.size / 2.f),
          m_stride(std::clamp(static_cast<int>(m_outer + m_inner + 4) / 5, 1, kLongestStride)),
          m_distance(selection, Rim() + kAround * m_stride),
          m_light(LightOf(bevel.light)),
          m_diagonal(PointDistance({}, QPoint(m_box.width(), m_box.height()))),
          m_highlightMode(ModeAt(ModeList::Pixel, bevel.highlightMode)),
          m_shadowMode(ModeAt(ModeList::Pixel, bevel.shadowMode)) {
        if (bevel.textured && !texture.isNull()) m_texture.emplace(texture, m_box.size(), bevel.textureScale);
    }

    QRect Box() const { return m_box + (QMargins() + Rim()); }

    // Its alpha says how much of the pixel the bevel covers.
    QRgb ColorAt(int x, int y, QRgb under) const {
        const float exact = m_distance.At(x, y), depth = m_bevel.antiAlias ? EvenDepth(x, y) : exact;
        // What is selected is covered wholly, or its old colour would show along the edge.
        const int coverage = exact >= 0 ? 255 : ClampToByte(255.0 * (depth + m_outer + 1));
        if (coverage == 0) return 0;
        const int slope = m_bevel.antiAlias ? ClampToByte(255.0 * (m_inner - depth))
                          : depth < m_inner ? 255
                                            : 0;
        const QRgb color = slope == 0 ? FaceColor(x, y, under)
                           : slope == 255
                               ? SlopeColor(x, y, depth, under)
                               : MixColors(FaceColor(x, y, under), SlopeColor(x, y, depth, under), slope);
        // The sheen darkens towards the place that lies opposite the light.
        const int sheen = std::clamp(DistanceLevel(x, y, QPointF(1, 1) - m_light), 1, 255);
        return (MixColors(color, LightColor(sheen), kSheen) & RGB_MASK) | QRgb(coverage) << 24;
    }

  private:
    int Rim() const { return static_cast<int>(std::ceil(m_outer)); }

    // The mean depth around a pixel: it has no stairs, and a straight slope is as steep as it was.
    float EvenDepth(int x, int y) const {
        float sum = 0;
        for (int v = y - 1; v <= y + 1; ++v)
            for (int u = x - 1; u <= x + 1; ++u) sum += m_distance.At(u, v);
        return sum / 9;
    }

    QRgb LightColor(int level) const { return MixColors(m_bevel.shadowColor, m_bevel.highlightColor, level); }

    // The distance from a place given in parts of the box; 255 is the box's diagonal.
    int DistanceLevel(int x, int y, QPointF place) const {
        const QPointF pixel(m_box.left() + place.x() * m_box.width(),
                            m_box.top() + place.y() * m_box.height());
        return PointDistance(QPointF(x, y), pixel) * 255 / m_diagonal;
    }

    // The direction in which the slope falls, of length 1; none on a ridge.
    QPointF Facing(int x, int y) const {
        float dx = 0, dy = 0;
        const int reach = kAround * m_stride;
        for (int along = -reach; along <= reach; along += m_stride)
            for (int across = m_stride; across <= reach; across += m_stride) {
                dx += m_distance.At(x - across, y + along) - m_distance.At(x + across, y + along);
                dy += m_distance.At(x + along, y - across) - m_distance.At(x + along, y + across);
            }
        return QPointF(dx, dy) / std::max(1.f, std::sqrt(dx * dx + dy * dy));
    }

    // A slope is as bright as the place on the rim of a disc that faces the same way, whatever the shape.
    int SlopeLight(int x, int y) const {
        const QPointF onDisc = QPointF(0.5, 0.5) + Facing(x, y) / 2;
        return ClampToByte(255 - PointDistanceExact(onDisc, m_light) * 255 / std::numbers::sqrt2);
    }

    QRgb SlopeColor(int x, int y, float depth, QRgb under) const {
        const int light = SlopeLight(x, y);
        const float down = (m_inner - depth) / std::max(m_inner + m_outer, m_inner - depth);
        const int across = static_cast<int>(128 + (light - 128) * down);
        const int shaped = m_bevel.contour((Steepened(across) + across) / 2);
        const int strength =
            m_bevel.technique == Bevel::Smooth ? std::min(255, 2 * std::abs(shaped - 128)) : shaped;
        return Blended(MixColors(m_bevel.baseColor, LightColor(light), strength), under, kSlopeShadowBelow);
    }

    QRgb FaceColor(int x, int y, QRgb under) const {
        const int level = Steepened(255 - std::min(255, DistanceLevel(x, y, m_light)));
        const QRgb lit = MixColors(m_bevel.baseColor, qRgb(level, level, level), m_bevel.centreLight);
        const QRgb color = Blended(lit, under, kFaceShadowBelow);
        if (!m_texture) return color;
        CColorTriple hsv = CColorTriple::Of(m_texture->At(x - m_box.left(), y - m_box.top())).RgbToHsv();
        hsv.r = CColorTriple::Of(color).RgbToHsv().r;
        return MixColors(hsv.HsvToRgb().ToRgb(), color, std::abs(m_bevel.textureDepth));
    }

    QRgb Blended(QRgb color, QRgb under, int shadowBelow) const {
        const int brightness = StrongestChannel(color);
        const auto blend = [&](Blend mode, int opacity, int beyond, int onset) {
            const int weight = opacity * std::min(beyond, onset) / onset * qAlpha(under) / 255;
            return mode == Blend::Normal ? color : Tint(mode, color, under, weight);
        };
        if (brightness > kHighlightFrom)
            return blend(m_highlightMode, m_bevel.highlightOpacity, brightness - kHighlightFrom, kOnset);
        if (brightness < shadowBelow)
            return blend(m_shadowMode, m_bevel.shadowOpacity, shadowBelow - brightness,
                         std::min(kOnset, shadowBelow));
        return color;
    }

    const Bevel& m_bevel;
    const QRect m_box;
    const float m_outer, m_inner;  // width of the slope on each side of the edge
    const int m_stride;            // between the pixels that give its direction
    const EdgeDistance m_distance;
    const QPointF m_light;
    const int m_diagonal;
    const Blend m_highlightMode, m_shadowMode;
    std::optional<PatternTiles> m_texture;
};

}  // namespace

bool HasRoomForBevel(const CMaskBitmap& selection) {
    return selection.GetWidth() >= kLeastSide || selection.GetHeight() >= kLeastSide;
}

void RenderBevelEmboss(QImage& picture, const Surroundings& around, const CObjSelect& selection,
                       const Bevel& bevel, const QImage& texture) {
    const Relief relief(selection, bevel, texture);
    ForEachPixelIn(picture, relief.Box(), Random(), [&](QRgb& pixel, int x, int y, Random&) {
        const QRgb color = relief.ColorAt(x, y, pixel);
        const int weight = qAlpha(color) * bevel.opacity / 255;
        pixel = Tint(Blend::Normal, pixel, color, weight);
        if (bevel.style != Bevel::Inner) around.LayBehind(pixel, x, y, Blend::Normal, color, weight);
    });
}

#include "core/style/bevel.h"

#include <cmath>
#include <numbers>
#include <optional>

#include "core/base/geometry.h"
#include "core/color/color_triple.h"
#include "core/style/edge_distance.h"
#include "core/style/pattern_tile.h"

namespace {

constexpr int kLeastSide = 10;
constexpr int kSheen = 75;  // how much of the sheen over the whole shape is in each colour
// Brightness from which the highlight's mode counts, and below which the shadow's does.
constexpr int kHighlightFrom = 180;
constexpr int kSlopeShadowBelow = 120;
constexpr int kFaceShadowBelow = 12;
constexpr int kAround = 2;  // pixels to each side that smoothing and the direction of a slope look at

// A wide slope looks farther around, or the stairs of the edge would draw streaks across it.
constexpr int kLongestStride = 6;

int BrightnessOf(QRgb color) {
    return std::max({qRed(color), qGreen(color), qBlue(color)});
}

// Twice the contrast in the upper half of the levels; the lower half is flat.
int Steepened(int level) {
    return std::clamp((2 * level - 255) / 3 * 3 + 128, 128, 255);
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
          m_light(bevel.light + QPointF(0.25, -0.25)),
          m_diagonal(PointDistance({}, QPoint(m_box.width(), m_box.height()))),
          m_highlightMode(ModeAt(ModeList::Pixel, bevel.highlightMode)),
          m_shadowMode(ModeAt(ModeList::Pixel, bevel.shadowMode)) {
        if (bevel.textured && !texture.isNull()) m_texture.emplace(texture, m_box.size(), bevel.textureScale);
    }

    QRect Box() const { return m_box + (QMargins() + Rim()); }
    // Outside the selection the bevel shows on empty places, and must leave no seam along a soft edge. Inside
    // it only colours what is there.
    bool RaisesAlpha(int x, int y, QRgb under) const {
        const float depth = m_distance.At(x, y);
        return m_outer > 0 && (depth < 0 || (depth < 1 && qAlpha(under) > 0));
    }
    bool IsSlope(int x, int y) const {
        const float depth = m_distance.At(x, y);
        return depth > -m_outer - 1 && depth < m_inner;
    }

    // Its alpha says how much of the pixel the bevel covers.
    QRgb ColorAt(int x, int y, QRgb under) const {
        const float depth = m_distance.At(x, y);
        const int coverage = ClampToByte(255.0 * (depth + m_outer + 1));
        if (coverage == 0) return 0;
        const QRgb color = depth < m_inner ? SlopeColor(x, y, depth, under) : FaceColor(x, y, under);
        // The sheen darkens towards the light's mirror image in the middle row.
        const int sheen = std::clamp(DistanceLevel(x, y, {m_light.x(), 1 - m_light.y()}), 1, 255);
        return (MixColors(color, LightColor(sheen), kSheen) & RGB_MASK) | QRgb(coverage) << 24;
    }

  private:
    int Rim() const { return static_cast<int>(std::ceil(m_outer)); }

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
        const int brightness = BrightnessOf(color);
        const auto blend = [&](Blend mode, int opacity) {
            return mode == Blend::Normal ? color : Tint(mode, color, under, opacity * qAlpha(under) / 255);
        };
        return brightness > kHighlightFrom ? blend(m_highlightMode, m_bevel.highlightOpacity)
               : brightness < shadowBelow  ? blend(m_shadowMode, m_bevel.shadowOpacity)
                                           : color;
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

// The mean around a pixel, in which each colour counts as much as it covers.
QRgb Smoothed(const ConstRows& colors, int x, int y) {
    int red = 0, green = 0, blue = 0, coverage = 0, count = 0;
    for (int v = std::max(y - kAround, 0); v <= std::min(y + kAround, colors.Height() - 1); ++v)
        for (int u = std::max(x - kAround, 0); u <= std::min(x + kAround, colors.Width() - 1); ++u) {
            const QRgb color = colors[v][u];
            red += qRed(color) * qAlpha(color);
            green += qGreen(color) * qAlpha(color);
            blue += qBlue(color) * qAlpha(color);
            coverage += qAlpha(color);
            ++count;
        }
    return coverage == 0 ? 0 : qRgba(red / coverage, green / coverage, blue / coverage, coverage / count);
}

}  // namespace

bool HasRoomForBevel(const CMaskBitmap& selection) {
    return selection.GetWidth() >= kLeastSide || selection.GetHeight() >= kLeastSide;
}

void RenderBevelEmboss(QImage& picture, const CObjSelect& selection, const Bevel& bevel,
                       const QImage& texture) {
    const Relief relief(selection, bevel, texture);
    const QRect box = relief.Box(), area = (box + (QMargins() + kAround)) & picture.rect();
    if (area.isEmpty()) return;
    const QPoint corner = area.topLeft();
    QImage painted = Needed(NewPicture(area.width(), area.height()));
    const ConstRows under = ReadRows(picture);
    ForEachPixelIn(painted, box.translated(-corner), Random(), [&](QRgb& color, int u, int v, Random&) {
        const int x = u + corner.x(), y = v + corner.y();
        color = relief.ColorAt(x, y, under[y][x]);
    });

    const ConstRows colors = ReadRows(painted);
    ForEachPixelIn(picture, box, Random(), [&](QRgb& pixel, int x, int y, Random&) {
        const int u = x - corner.x(), v = y - corner.y();
        const QRgb color = bevel.antiAlias && relief.IsSlope(x, y) ? Smoothed(colors, u, v) : colors[v][u];
        const int weight = qAlpha(color) * bevel.opacity / 255;
        pixel = relief.RaisesAlpha(x, y, pixel) ? Cover(Blend::Normal, pixel, color, weight)
                                                : Tint(Blend::Normal, pixel, color, weight);
    });
}

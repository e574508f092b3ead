#pragma once

#include <QImage>
#include <cstdint>
#include <optional>
#include <vector>

#include "core/brush/brush_stroke.h"
#include "core/picture/mix_colors.h"
#include "core/picture/picture.h"
#include "core/picture/pixel_pass.h"

// The walk that the erasing and retouching tools share. For them a tip is only a stencil: it says which
// places a dab touches, and the distance from the centre says how strongly.

struct StencilRule {
    enum Reach { Inside, WithRim, WholeTip };
    Reach reach = Inside;  // of the circle that just fits the tip
    int darkest = 10;      // a place needs a channel of the tip above this
};

class Stencil {
  public:
    static constexpr int kUncovered = 0xffff;

    // However small or dark the tip is, the radius is at least 1 and the centre is covered.
    explicit Stencil(const QImage& tip, const StencilRule& rule = {});

    const QImage& Tip() const { return m_tip; }
    int Radius() const { return m_radius; }
    // From the centre, for each pixel of a row of the tip.
    const uint16_t* Distances(int row) const { return m_distances.data() + row * m_tip.width(); }
    // `full` at the centre, falling evenly to 0 on the rim.
    int Fade(int full, int distance) const { return std::max(0, full - full * distance / m_radius); }

  private:
    QImage m_tip;
    int m_radius;
    std::vector<uint16_t> m_distances;
};

struct DabPlace {
    QPoint at;     // in the layer
    QPoint inTip;  // in the tip
    int distance;
    QRgb pixel;  // of the layer, as it is now
};

// Each covered place of a dab becomes `kernel(place)`; from the bottom row upwards, each row from the left.
// Returns the rectangle that may have changed.
template <class Kernel>
QRect WalkDab(const StrokeTarget& target, const Stencil& stencil, QPoint center, Kernel&& kernel) {
    const QRect dab = DabRect(stencil.Tip(), center);
    if (!dab.intersects(target.picture.rect())) return {};
    const Rows rows = WriteRows(target.picture);
    const QRect area = dab & target.picture.rect();
    for (int y = area.bottom(); y >= area.top(); --y) {
        const uint16_t* distances = stencil.Distances(y - dab.top());
        QRgb* row = rows[y];
        for (int x = area.left(); x <= area.right(); ++x) {
            const int distance = distances[x - dab.left()];
            if (distance == Stencil::kUncovered) continue;
            row[x] = kernel(DabPlace{{x, y}, QPoint(x, y) - dab.topLeft(), distance, row[x]});
        }
    }
    return area;
}

// A pixel that must lie inside the picture.
inline QRgb PixelOf(const QImage& picture, QPoint at) {
    return reinterpret_cast<const QRgb*>(picture.constScanLine(at.y()))[at.x()];
}

// A pixel that shows something; nothing outside the picture and on an empty place.
inline std::optional<QRgb> VisiblePixel(const QImage& picture, QPoint at) {
    if (!picture.valid(at) || qAlpha(PixelOf(picture, at)) == 0) return {};
    return PixelOf(picture, at);
}

// Beyond its edges a picture repeats them.
inline QRgb NearestPixel(const QImage& picture, QPoint at) {
    return PixelOf(picture,
                   {std::clamp(at.x(), 0, picture.width() - 1), std::clamp(at.y(), 0, picture.height() - 1)});
}

#pragma once

#include <QImage>
#include <QPoint>
#include <QRect>
#include <cstdint>
#include <optional>
#include <vector>

#include "core/brush/brush_settings.h"

// What dabs are laid into: the pixels of a layer, and the layer as it was when the stroke began. No dab minds
// the selection, which acts on the whole stroke.
struct StrokeTarget {
    QImage& picture;
    const QImage& before;
    // For a brush whose dabs start from `before`: how strongly the stroke has covered each pixel so far (8
    // bits, as large as the picture). A soft dab then leaves what an earlier one has covered more strongly.
    QImage* covered = nullptr;
};

struct BrushDab {
    QPoint center;  // a pixel of the layer
    QRgb color;
    // For a brush that writes only into a colour: it paints what was near this one when the stroke began.
    std::optional<QRgb> replaces = {};
    // How it rounds, 0 … 254. A faint dab moves a channel by less than a level: only when the dabs of a
    // stroke run through all of these do they add up to their colour. Without one, it rounds back to what is
    // there.
    std::optional<int> bias = {};
};

// How a dab with this bias rounds at one of its places. If all of them rounded alike, a faint soft stroke
// would have ribs; so each begins elsewhere in the series, by a hash that looks like noise in every
// direction.
inline int BiasAt(QPoint place, int bias) {
    uint32_t scatter = place.x() * 0x9e3779b1u + place.y() * 0x85ebca77u;
    scatter = (scatter ^ scatter >> 15) * 0x2c1b3c6du;
    scatter = (scatter ^ scatter >> 12) * 0x297a2d39u;
    return static_cast<int>((bias + (scatter >> 16)) % 255);
}

// Lays dabs of the brush, one after the other, with an opacity of 0 … 255. Returns the rectangle that may
// have changed; parts beyond the layer are cut off.
QRect RenderBrushStroke(const StrokeTarget& target, const QImage& tip, const BrushSettings& settings,
                        const std::vector<BrushDab>& dabs, int opacity);

// Where a tip lies when its middle pixel is on `center`.
inline QRect DabRect(const QImage& tip, QPoint center) {
    return QRect(center - QPoint(tip.width() / 2, tip.height() / 2), tip.size());
}

// The points at which dabs are laid on the way from one point to the next, and nothing on a way shorter than
// the spacing. The last one is `to`.
template <class Dab>
bool ForEachDab(QPoint from, QPoint to, int spacing, Dab&& dab) {
    const QPoint way = to - from;
    const int count = way.manhattanLength() / std::max(1, spacing);
    for (int i = 1; i <= count; ++i)
        dab(from + QPoint(static_cast<int>(static_cast<double>(i) * way.x() / count),
                          static_cast<int>(static_cast<double>(i) * way.y() / count)));
    return count > 0;
}

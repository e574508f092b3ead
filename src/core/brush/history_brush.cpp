/*
 * Paints from a snapshot of the layer in two ways. The history brush fades the pixels under one
 * dab towards what the snapshot holds there. The art history brush searches a square of the
 * snapshot for edges and lays a whole stamp in the colour of each one it finds. Both shift layer
 * positions by the snapshot's offset before they read it.
 */
#include "core/brush/history_brush.h"

#include <algorithm>

#include "core/blend/modes.h"
#include "core/brush/in_mode.h"
#include "core/color/color_match.h"
#include "core/picture/paint.h"

namespace {

// `outward` grows with the distance from the centre, from 0 towards the opacity. At an opacity of
// 200, halfway out, it is 100: Soft gives 100, Hard 66, Hollow 100, Blocks 33 and Flat 200.
int StampWeight(ArtStyle style, int opacity, int outward) {
    switch (style) {
        case ArtStyle::Soft:
            return opacity - outward;
        case ArtStyle::Hard:
            return opacity / 3;
        case ArtStyle::Hollow:
            return outward;
        case ArtStyle::Blocks:
            return outward / 3;
        case ArtStyle::Flat:
            break;
    }
    return opacity;
}

// Rounds each channel down to a multiple of 7, so 100 becomes 98 and 255 becomes 252. A second
// stamp on the same place changes nothing more by this.
QRgb Coarse(QRgb color) {
    constexpr int kStep = 7;
    const auto down = [](int v) { return v / kStep * kStep; };
    return qRgba(down(qRed(color)), down(qGreen(color)), down(qBlue(color)), qAlpha(color));
}

QRect PaintArtStamp(const StrokeTarget& target, const Stencil& stencil, QPoint center, QRgb color,
                    const ArtHistory& art) {
    const bool coarse = art.style == ArtStyle::Hard || art.style == ArtStyle::Blocks;
    return WalkDab(target, stencil, center, [&](const DabPlace& place) {
        const int outward = art.opacity * place.distance / stencil.Radius();
        const int weight = StampWeight(art.style, art.opacity, outward) * qAlpha(color) / 255;
        return LayPaint(coarse ? Coarse(place.pixel) : place.pixel, color, weight);
    });
}

// A mix by a `weight` of 255² parts in which the alpha moves too; each colour counts as much as it is
// visible. All of it is rounded down after `bias`/255 is added.
QRgb CrossFade(QRgb from, QRgb to, int weight, int bias) {
    constexpr int kAll = 255 * 255;
    const uint32_t kept = qAlpha(from) * (kAll - weight), taken = qAlpha(to) * weight, whole = kept + taken;
    // Nothing visible is left to weigh the colours by, and the mix would divide by zero.
    if (whole == 0) return weight == kAll ? to : from;
    // With both pixels opaque and a weight of 255, a channel going from 0 to 51 should rise by
    // 0.2: it becomes 1 for a bias of 204 to 254 and stays 0 below that. A bias of 255 would lift
    // even an unchanged colour by a level, so it must stay below.
    const auto mix = [=](int s, int c) {  // 32 bits just hold the sum
        return static_cast<int>((s * kept + c * taken + whole * bias / 255) / whole);
    };
    return qRgba(mix(qRed(from), qRed(to)), mix(qGreen(from), qGreen(to)), mix(qBlue(from), qBlue(to)),
                 static_cast<int>((whole + 255 * bias) / kAll));
}

// The colour of the edge between a pixel and the next; nothing where they are alike.
std::optional<QRgb> EdgeColor(const QImage& picture, QPoint at, const ArtHistory& art) {
    const auto left = VisiblePixel(picture, at), right = VisiblePixel(picture, at + QPoint(1, 0));
    if (!left || !right || IsColorSimilar(*left, *right, art.tolerance / 2)) return {};
    if (art.mode != 0) return BlendPixel(art.mode, *left, *right, 0);
    // The lighter of the two wins, and the right one if they are equally light.
    return MeanGrey(*right) < MeanGrey(*left) ? left : right;
}

}  // namespace

QRect RenderHistoryBrush(const StrokeTarget& target, const Stencil& stencil, QPoint center,
                         const Snapshot& snapshot, int opacity, int mode, int bias) {
    return WalkDab(target, stencil, center, [&](const DabPlace& place) {
        const QPoint at = place.at + snapshot.offset;
        if (!snapshot.picture.valid(at)) return place.pixel;
        QRgb earlier = PixelOf(snapshot.picture, at);
        // Where the snapshot is less opaque than the layer and does not count the place as held,
        // the layer keeps its alpha: only the colour comes back, and from a fully transparent
        // pixel not even that.
        if (qAlpha(earlier) < qAlpha(place.pixel) && !snapshot.Held(at)) {
            if (qAlpha(earlier) == 0) return place.pixel;
            earlier = WithAlphaOf(earlier, place.pixel);
        }
        const QRgb then = InMode(mode, earlier, PixelOf(target.before, place.at));
        // Two factors of up to 255 make the 255² parts that CrossFade expects; a larger opacity
        // would wrap its unsigned sums.
        return CrossFade(place.pixel, then, stencil.Fade(255, place.distance) * opacity,
                         BiasAt(place.at, bias));
    });
}

QRect RenderArtHistoryBrush(const StrokeTarget& target, const Stencil& stencil, QPoint center,
                            const Snapshot& snapshot, const ArtHistory& art) {
    // The square is at least as wide as the tip, and at least 2 so that the loops below look at
    // one place or more.
    const int tip = stencil.Tip().width(), side = std::max({art.area, tip, 2});
    const int skipped = tip / 4;  // after a stamp, so that they don't pile up
    const QPoint corner = center + QPoint(-side / 2, side / 2);
    QRect changed;
    for (int y = 1; y < side; ++y) {
        bool stamped = false;
        for (int x = 0; x < side - 1; ++x) {
            // Rows run from the bottom up. Edges are sought in the snapshot, not in the layer that
            // the stamps are changing.
            const QPoint at = corner + QPoint(x, -y);
            const auto color = EdgeColor(snapshot.picture, at + snapshot.offset, art);
            if (!color) continue;
            changed |= PaintArtStamp(target, stencil, at, *color, art);
            stamped = true;
            // The loop adds one more: with a tip of 20, 5 places are skipped and the sixth is
            // looked at next. Rows are skipped likewise, but only after one that got a stamp.
            x += skipped;
        }
        if (stamped) y += skipped;
    }
    return changed;
}

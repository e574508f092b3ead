// Small patches on a grid along the contours that are pinched, rolled, dented or patterned; and the seam.

#include <cmath>

#include "core/base/geometry.h"
#include "core/base/ray_fan.h"
#include "core/filter/contour/contour_effects.h"
#include "core/transform/radial_warp.h"

namespace {

// Where a patch lies, and how strong it is.
struct Patch {
    Patch(const ContourCanvas& canvas, const ContourPixel& p)
        : box(canvas.BoxAround(p, std::max(1, canvas.amplitude / 2))),
          width(box.width() - 1),
          height(box.height() - 1),
          weight(canvas.amplitude + 50) {}

    QRect box;
    int width;  // from its first column to its last
    int height;
    int weight;
};

// Each pixel of the ellipse takes its colour from `source(way from the middle, share of the way to the rim)`,
// mostly as that was before any effect.
template <class Source>
void WarpPatch(ContourCanvas& canvas, const Patch& patch, double reach, const Source& source) {
    const int cx = (patch.width - 1) / 2, cy = (patch.height - 1) / 2;
    const double radius = std::max(cx, cy), longer = std::max(patch.width, patch.height);
    const double sx = longer / patch.width, sy = longer / patch.height;
    const QPoint corner = patch.box.topLeft();
    for (int j = 0; j < patch.height; ++j) {
        for (int i = 0; i < patch.width; ++i) {
            const QPointF way((i - cx) * sx, (j - cy) * sy);
            const double distance = PointDistanceExact(way, {});
            if (distance >= radius || GetDistance(QPointF(i - cx, j - cy), {}) >= reach) continue;
            if (qAlpha(canvas.ReferenceCopy[corner.y() + j][corner.x() + i]) == 0) continue;
            const QPointF found = source(way, distance / radius);
            const QPoint from = corner + QPoint(std::clamp(int(found.x() / sx + cx), 0, patch.width - 1),
                                                std::clamp(int(found.y() / sy + cy), 0, patch.height - 1));
            canvas[corner + QPoint(i, j)] =
                MixColors(canvas[from], canvas.ReferenceCopy[from.y()][from.x()], 255 - patch.weight);
        }
    }
}

// Colours of the rim are drawn along rays from the middle: to their own side (a dent) or to the other one.
// Later rays cover earlier ones, so one move for each pixel is left.
std::vector<ContourCanvas::Move> RayMoves(int rx, int ry, bool bulge) {
    const QPoint middle(kMostReach, kMostReach);  // clear of 0, where truncating changes its direction
    const std::vector<QPoint> outline = EllipseOutline(middle, rx, ry);
    std::map<std::pair<int, int>, QPoint> sources;
    for (size_t i = 1; i < outline.size(); ++i) {
        if (GetDistance(outline[i], middle) >= rx) continue;
        const Walk side = bulge ? Walk(outline[i], outline[i - 1]) : Walk(outline[i - 1], outline[i]);
        ForEachStep(side, WalkEnd::Included, [&](QPoint rim, int) {
            const QPoint from = rim - middle;
            ForEachStep(Walk({}, bulge ? -from : from), WalkEnd::Included, [&](QPoint to, int) {
                sources[{to.y(), to.x()}] = from;
            });
        });
    }
    std::vector<ContourCanvas::Move> moves;
    for (const auto& [to, from] : sources) moves.push_back({from, {to.second, to.first}});
    return moves;
}

void RayPatch(ContourCanvas& canvas, const ContourPixel& p, bool bulge) {
    if (!p.OnGridPoint(canvas.amplitude / 4)) return;
    const Patch patch(canvas, p);
    const int rx = patch.width / 2, ry = patch.height / 2;
    const auto [moves, isNew] = canvas.rayMoves.try_emplace({rx, ry});
    if (isNew) moves->second = RayMoves(rx, ry, bulge);
    const QPoint middle = MiddleOf(patch.box);
    for (const auto& move : moves->second) {
        const QPoint from = middle + move.from, to = middle + move.to;
        if (canvas.Contains(from) && canvas.Contains(to))
            canvas[to] = WithAlphaOf(canvas.ReferenceCopy[from.y()][from.x()], canvas[to]);
    }
}

// Each pixel is mixed with one half a patch away: outwards (+1) or across the middle (-1).
void PatternPatch(ContourCanvas& canvas, const ContourPixel& p, int direction) {
    if (!p.OnGridPoint(canvas.amplitude / 2)) return;
    const Patch patch(canvas, p);
    const QPoint middle = MiddleOf(patch.box), shift = QPoint(patch.width / 2, patch.height / 2) * direction;
    canvas.ForEachInDisc(patch.box, middle, patch.width / 2, [&](QRgb& pixel, int x, int y, int) {
        const QPoint partner(x < middle.x() ? x - shift.x() : x + shift.x(),
                             y < middle.y() ? y - shift.y() : y + shift.y());
        if (canvas.Contains(partner))
            pixel = MapChannels(canvas[partner], pixel, [](int a, int b) { return (a + b) / 2; });
    });
}

// The first of the eight neighbours that differs most from a sum of channels; the place itself without one.
QPoint MostDifferentNeighbour(const ContourCanvas& canvas, QPoint place, int sum) {
    const int left = std::max(0, place.x() - 1), right = std::min(canvas.target.Width() - 1, place.x() + 1);
    const int last = std::min(canvas.target.Height() - 1, place.y() + 1);
    // The difference and the place in one number, so that the choice needs no branch.
    int best = 0;
    for (int y = std::max(0, place.y() - 1); y <= last; ++y) {
        const QRgb* row = canvas.target[y];
        for (int x = left; x <= right; ++x) {
            const int rank = (place.y() + 1 - y) * 4 + (place.x() + 1 - x);
            const int difference = std::abs(ChannelSum(row[x]) - sum);
            best = std::max(best, x == place.x() && y == place.y() ? 0 : difference * 16 + rank);
        }
    }
    return best < 16 ? place : place + QPoint(1 - best % 4, 1 - best % 16 / 4);
}

}  // namespace

void PinchPatch(ContourCanvas& canvas, const ContourPixel& p) {
    if (!p.OnGridPoint(canvas.amplitude / 2)) return;
    const Patch patch(canvas, p);
    WarpPatch(canvas, patch, patch.width / 2, [](QPointF way, double share) {
        return share > 0 ? way / std::sin(std::numbers::pi * share / 2) : way;
    });
}

void RollPatch(ContourCanvas& canvas, const ContourPixel& p) {
    if (!p.OnGridPoint(canvas.amplitude / 2)) return;
    WarpPatch(canvas, Patch(canvas, p), kMostReach, [](QPointF way, double share) {
        const double angle = DegToRad(-100) * (1 - share) * (1 - share);
        const double sine = std::sin(angle), cosine = std::cos(angle);
        return QPointF(cosine * way.x() - sine * way.y(), sine * way.x() + cosine * way.y());
    });
}

void BulgePatch(ContourCanvas& canvas, const ContourPixel& p) {
    RayPatch(canvas, p, true);
}

void DentPatch(ContourCanvas& canvas, const ContourPixel& p) {
    RayPatch(canvas, p, false);
}

void WrinklePatch(ContourCanvas& canvas, const ContourPixel& p) {
    PatternPatch(canvas, p, -1);
}

void DiamondPatch(ContourCanvas& canvas, const ContourPixel& p) {
    PatternPatch(canvas, p, +1);
}

void FlatColourPatch(ContourCanvas& canvas, const ContourPixel& p) {
    if (!p.OnGridPoint(canvas.amplitude / 4)) return;
    const Patch patch(canvas, p);
    const int radius = patch.width / 2;
    const QPoint middle = patch.box.topLeft() + QPoint(radius, radius);
    if (!canvas.Contains(middle)) return;
    canvas.ForEachInDisc(patch.box, middle, radius, [&, flat = canvas[middle]](QRgb& pixel, int, int, int) {
        pixel = MapChannels(pixel, flat, [&](int c, int to) { return c + patch.weight * (to - c) / 255; });
    });
}

// The pixel's colour runs on along the strongest difference, darker at first and from the tenth step lighter.
void Seam(ContourCanvas& canvas, const ContourPixel& p) {
    const QRgb color = canvas.ReferenceCopy[p.y][p.x], dark = DarkShade(color);
    QPoint place = p.Place();
    for (int step = 0; step < canvas.amplitude; ++step) {
        place = MostDifferentNeighbour(canvas, place, ChannelSum(color));
        const int weight = canvas.HighLevel * (10 - step) / 10 / 4;
        canvas[place] = MapChannels(color, dark, [weight](int c, int d) {
            const int shade = ClampToByte(d + weight * (c - d) / 255);
            return (c * 255 + (shade - c) * weight) / 255;
        });
    }
}

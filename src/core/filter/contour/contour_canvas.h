#pragma once

#include <array>
#include <map>

#include "core/filter/color_mix.h"
#include "core/filter/contour/contour_filter.h"
#include "core/filter/self_blend.h"

// A pixel that lies on a contour.
struct ContourPixel {
    int x;
    int y;
    bool falls;  // its left neighbour lies in a lighter band
    int number;  // so many contour pixels of the chosen channel come before it

    QPoint Place() const { return {x, y}; }

    // A step below 1 counts as 1.
    static bool IsMultiple(int value, int step) { return step <= 1 || value % step == 0; }
    bool OnColumn(int step) const { return IsMultiple(x, step); }
    bool OnGridLine(int step) const { return IsMultiple(x, step) || IsMultiple(y, step); }
    bool OnGridPoint(int step) const { return IsMultiple(x, step) && IsMultiple(y, step); }
};

// No effect reaches farther from its pixel, but for the seam and the drops, which read their neighbours.
constexpr int kMostReach = 2 * kMostAmplitude;

// What the effects draw on and with.
struct ContourCanvas {
    Rows target;
    ConstRows ReferenceCopy;  // the picture before anything is drawn
    QRect open;               // what may be written: the picture, or one band of its rows
    int amplitude;
    int HighLevel;
    int LowLevel;
    const SelfBlend& selfBlend;
    Random random;

    // For each size of patch, where the rays of a dent or a bulge take each colour from and where to.
    struct Move {
        QPoint from;
        QPoint to;
    };
    std::map<std::pair<int, int>, std::vector<Move>> rayMoves = {};

    bool Contains(QPoint p) const { return target.Contains(p.x(), p.y()); }
    QRgb& operator[](QPoint p) const { return target[p.y()][p.x()]; }

    // A box whose first corner is held inside the picture. Its last column and row belong to it, and may
    // lie just beyond the picture.
    QRect Box(QPoint corner, int width, int height) const {
        const int left = std::max(0, corner.x()), top = std::max(0, corner.y());
        return QRect(QPoint(left, top),
                     QPoint(std::min(target.Width(), left + width), std::min(target.Height(), top + height)));
    }
    QRect BoxAround(const ContourPixel& p, int reach) const {
        return Box({p.x - reach, p.y - reach}, 2 * reach, 2 * reach);
    }

    // A weight within the user's limits; where they cross, the lower one holds.
    template <class Number>
    Number Held(Number weight) const {
        return std::max<Number>(LowLevel, std::min<Number>(HighLevel, weight));
    }

    // `visit(pixel, x, y, distance)` for what is open of a box and nearer to `centre` than `radius` (at most
    // kMostReach), row by row. Distances are truncated.
    template <class Visit>
    void ForEachInDisc(const QRect& box, QPoint centre, int radius, Visit&& visit) const {
        if (radius < 1) return;
        const QPoint corner(radius - 1, radius - 1);
        const QRect area = box & open & QRect(centre - corner, centre + corner);
        for (int y = area.top(); y <= area.bottom(); ++y) {
            QRgb* row = target[y];
            const int up = std::abs(y - centre.y()), half = kDiscs.halfWidths[radius][up];
            const uchar* distances = kDiscs.distances[up];
            const int last = std::min(area.right(), centre.x() + half);
            for (int x = std::max(area.left(), centre.x() - half); x <= last; ++x)
                visit(row[x], x, y, int(distances[std::abs(x - centre.x())]));
        }
    }

  private:
    struct Discs {
        Discs();
        uchar distances[kMostReach][kMostReach];
        uchar halfWidths[kMostReach + 1][kMostReach] = {};  // by radius and row
    };
    static const Discs kDiscs;
};

// The middle of a box, rounded down.
inline QPoint MiddleOf(const QRect& box) {
    return {(box.left() + box.right()) / 2, (box.top() + box.bottom()) / 2};
}

// `weight(distance)` for each distance below the radius.
template <class Weight>
std::array<int, kMostReach> WeightsByDistance(int radius, Weight&& weight) {
    std::array<int, kMostReach> weights;
    for (int distance = 0; distance < radius; ++distance) weights[distance] = std::max(0, weight(distance));
    return weights;
}

// 255 in the middle of a disc, 0 at its rim.
inline int FallOff(int distance, int radius) {
    return 255 * (radius - distance) / radius;
}

// A colour screened and multiplied with itself.
inline QRgb LightShade(QRgb color) {
    return MapChannels(color, [](int c) { return c * (510 - c) / 255; });
}
inline QRgb DarkShade(QRgb color) {
    return MapChannels(color, [](int c) { return c * c / 255; });
}

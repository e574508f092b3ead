#pragma once

#include <QPoint>
#include <algorithm>
#include <vector>

#include "core/base/ray_fan.h"
#include "core/brush/round_dab.h"

// Tools that work along rays touch whatever the tip does not leave black.
constexpr StencilRule kRayStencil{.reach = StencilRule::WholeTip, .darkest = 0};

inline int RimRadius(const Stencil& stencil) {
    return std::max(1, stencil.Tip().width() / 2);
}

// The corners of a dab's rim, counter-clockwise.
inline std::vector<QPoint> DabRim(const Stencil& stencil, QPoint center) {
    // Worked out where no coordinate is negative, so that it has the same shape everywhere.
    const int radius = RimRadius(stencil);
    std::vector<QPoint> rim = EllipseOutline({radius, radius}, radius, radius);
    for (QPoint& point : rim) point = center + QPoint(point.x() - radius, radius - point.y());
    return rim;
}

// Walks from the centre of a dab to each point of its rim. `ray(rim point)` gives the kernel for that ray;
// each covered place on it becomes `kernel(pixel, fade)`, the fade falling from 255 to 0 on the way. Later
// rays work on what earlier ones have left. Returns the rectangle that may have changed.
template <class Ray>
QRect WalkRays(const StrokeTarget& target, const Stencil& stencil, QPoint center, Ray&& ray) {
    const QRect dab = DabRect(stencil.Tip(), center);
    if (!dab.intersects(target.picture.rect())) return {};
    const Rows rows = WriteRows(target.picture);
    const QRect area = dab & target.picture.rect();
    if (area.isEmpty()) return {};
    ForEachRay(center, DabRim(stencil, center), OutlineEnds::Open, WalkEnd::Included, [&](const Walk& walk) {
        const auto kernel = ray(walk.To());
        const int steps = std::max(1, walk.Length());
        ForEachStep(walk, WalkEnd::Included, [&](QPoint at, int step) {
            const QPoint inTip = at - dab.topLeft();
            if (!area.contains(at) || stencil.Distances(inTip.y())[inTip.x()] == Stencil::kUncovered) return;
            QRgb& pixel = rows[at.y()][at.x()];
            pixel = kernel(pixel, 255 * (steps - step) / steps);
        });
    });
    return area;
}

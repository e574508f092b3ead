/*
 * Turns a tip into a table of distances, row after row, which WalkDab reads to skip uncovered
 * places.
 */
#include "core/brush/round_dab.h"

#include <algorithm>

#include "core/base/geometry.h"

Stencil::Stencil(const QImage& tip, const StencilRule& rule) : m_tip(tip) {
    const QPoint center(tip.width() / 2, tip.height() / 2);
    // A tip of 30 by 30 gets radius 14; Fade divides by it.
    m_radius = std::max(1, static_cast<int>(PointDistance(center, QPoint(0, 0)) / 1.5));
    // For the whole tip the limit is kUncovered itself, so only darkness leaves places out.
    const int farthest = rule.reach == StencilRule::Inside    ? m_radius - 1
                         : rule.reach == StencilRule::WithRim ? m_radius
                                                              : kUncovered;
    for (int y = 0; y < tip.height(); ++y)
        for (int x = 0; x < tip.width(); ++x) {
            const QRgb level = PixelOf(tip, {x, y});
            const bool open = StrongestChannel(level) > rule.darkest;
            const int distance = PointDistance(center, QPoint(x, y));
            m_distances.push_back(distance == 0 || (open && distance <= farthest) ? distance : kUncovered);
        }
}

#include "core/style/inward_rays.h"

#include <algorithm>
#include <cmath>
#include <new>

namespace {

constexpr int kDirections = 8192;
// The edge of a compact shape keeps this far from the centre, and has no leap of more pixels than that.
constexpr float kLeastReach = 0.45f;
constexpr float kMostLeap = 2.5f;
// Edge pixels to each side that are averaged, so that their stairs draw no streaks along the rays.
constexpr int kEvenedOut = 4;
// Lengths are rounded to such parts of a step, so that what should be a whole number is one.
constexpr float kParts = 16;

QPoint CentreOf(const QRect& box) {
    return box.topLeft() + QPoint(box.width() / 2, box.height() / 2);
}

// A pixel as the centre of a box sees it. Both numbers stay the same when the box is stretched.
struct Bearing {
    float direction;  // 0 … kDirections, once around
    float reach;      // 0 in the centre, 1 on the outermost pixels of the box
};

Bearing BearingOf(const QRect& box, int x, int y) {
    const QPoint centre = CentreOf(box);
    const auto share = [](int way, int before, int behind) {
        return static_cast<float>(way) / std::max(1, way < 0 ? before : behind);
    };
    const float u = share(x - centre.x(), centre.x() - box.left(), box.right() - centre.x());
    const float v = share(y - centre.y(), centre.y() - box.top(), box.bottom() - centre.y());
    const float reach = std::max(std::abs(u), std::abs(v));
    if (reach == 0) return {0, 0};
    const float eighths = std::abs(u) >= std::abs(v) ? (u > 0 ? 1 : 5) + v / u : (v > 0 ? 3 : 7) - u / v;
    return {eighths * (kDirections / 8), reach};
}

// The edge in the order of its directions; empty unless the shape is compact.
std::vector<Bearing> CompactEdge(const CObjSelect& selection) {
    const QRect box = selection.GetRect();
    if (!selection.HitTest(CentreOf(box))) return {};
    std::vector<Bearing> edge;
    for (const QPoint& pixel : selection.EdgePixels()) {
        edge.push_back(BearingOf(box, box.left() + pixel.x(), box.top() + pixel.y()));
        if (edge.back().reach < kLeastReach) return {};
    }
    std::ranges::sort(edge, {}, &Bearing::direction);
    const float mostLeap = 2 * kMostLeap / std::min(box.width(), box.height());
    const auto leaps = [=](Bearing a, Bearing b) { return std::abs(a.reach - b.reach) > mostLeap; };
    return std::ranges::adjacent_find(edge, leaps) == edge.end() ? edge : std::vector<Bearing>();
}

std::vector<float> ReachByDirection(const std::vector<Bearing>& edge) {
    const int count = static_cast<int>(edge.size());
    std::vector<float> reaches(kDirections + 1);
    int next = 0;
    for (int direction = 0; direction <= kDirections; ++direction) {
        while (next < count && edge[next].direction < direction) ++next;
        for (int i = -kEvenedOut; i < kEvenedOut; ++i)
            reaches[direction] += edge[(next + i + kEvenedOut * count) % count].reach / (2 * kEvenedOut);
    }
    return reaches;
}

}  // namespace

InwardRays::InwardRays(const CObjSelect& selection, int growth)
    : m_box(selection.GetRect() + (QMargins() + growth)), m_growth(growth), m_mask(selection) {
    if (const std::vector<Bearing> edge = CompactEdge(selection); edge.empty()) {
        m_distance.emplace(selection, growth);
    } else {
        m_edge = ReachByDirection(edge);
        if (!m_mask.Stretch(m_box.width(), m_box.height())) throw std::bad_alloc();
    }
    m_levels = m_mask.Levels();
}

RayPlace InwardRays::OnShortestWay(int x, int y) const {
    const float depth = m_distance->At(x, y) + m_growth;
    if (depth <= -1) return {};
    const int mask =
        m_growth > 0 ? ClampToByte(255.0 * (depth + 1)) : m_levels[y - m_box.top()][x - m_box.left()];
    // The way in ends at the far side of the thickest part, so that thin strokes have room for a ramp.
    return {mask, std::max(depth, 0.f), 2 * (static_cast<int>(m_distance->Deepest()) + m_growth)};
}

RayPlace InwardRays::TowardsCentre(int x, int y) const {
    const int mask = m_levels[y - m_box.top()][x - m_box.left()];
    if (mask <= 128) return {};
    const Bearing bearing = BearingOf(m_box, x, y);
    const int left = (QPoint(x, y) - CentreOf(m_box)).manhattanLength();
    const float length = left == 0 ? std::min(m_box.width(), m_box.height()) / 2
                                   : left * m_edge[static_cast<int>(bearing.direction)] / bearing.reach;
    const float rounded = static_cast<int>(length * kParts + 0.5f) / kParts;
    return {mask, std::max(rounded - left, 0.f), static_cast<int>(rounded)};
}

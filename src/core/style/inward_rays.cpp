#include "core/style/inward_rays.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <new>
#include <numbers>
#include <numeric>

namespace {

constexpr int kDirections = 8192;
// The edge of a compact shape keeps this far from the centre, and has no leap of more pixels than that.
constexpr float kLeastReach = 0.45f;
constexpr float kMostLeap = 2.5f;
// Edge pixels to each side that are averaged, so that their stairs draw no streaks along the rays.
constexpr int kEvenedOut = 4;
// Lengths are rounded to such parts of a step, so that what should be a whole number is one.
constexpr float kParts = 16;
// A hole of so few pixels is a flaw of the selection, and no part of its shape.
constexpr size_t kPinhole = 9;

// The unselected pixels that hang together with one of a mask, if they are a pinhole.
std::vector<QPoint> PinholeAt(const CMaskBitmap& mask, QPoint first) {
    const RowsOf<const uchar> levels = mask.Levels();
    std::vector<QPoint> hole{first};
    for (size_t i = 0; i < hole.size(); ++i) {
        if (hole.size() > kPinhole || !levels.Contains(hole[i].x(), hole[i].y())) return {};
        for (const QPoint way : {QPoint(1, 0), QPoint(0, 1), QPoint(-1, 0), QPoint(0, -1)}) {
            const QPoint next = hole[i] + way;
            if (mask.GetPixel(next.x(), next.y()) <= 128 && std::ranges::find(hole, next) == hole.end())
                hole.push_back(next);
        }
    }
    return hole;
}

CObjSelect WithoutPinholes(const CObjSelect& selection) {
    CObjSelect closed = selection;
    bool changed = false;
    for (const QPoint& edge : selection.EdgePixels()) {
        // Only from where a hole may have its first pixel: below and to the right of selected ones.
        const int x = edge.x() + 1, y = edge.y(), level = selection.GetPixel(edge.x(), y);
        if (level <= 128 || selection.GetPixel(x, y) > 128 || selection.GetPixel(x, y - 1) <= 128) continue;
        for (const QPoint& pixel : PinholeAt(selection, {x, y})) {
            closed.SetPixel(pixel.x(), pixel.y(), level);
            changed = true;
        }
    }
    if (changed) closed.Finish();
    return closed;
}

// As long as the rays of a disc of the same area, so that a notch in a compact shape changes little. In thin
// strokes they end at the far side of the thickest part.
int ShortestWayLength(const CMaskBitmap& mask, int deepest, int growth) {
    qint64 area = 0;
    for (int y = 0; y < mask.GetHeight(); ++y)
        area += std::count_if(mask.GetRow(y), mask.GetRow(y) + mask.GetWidth(),
                              [](uchar level) { return level > 128; });
    return std::min(static_cast<int>(std::sqrt(area / std::numbers::pi)) + growth, 2 * (deepest + growth));
}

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

// How much farther the box is than the ellipse inside it.
float Slant(float direction) {
    const float aside = std::fmod(direction * 8 / kDirections, 2.f) - 1;
    return std::sqrt(1 + aside * aside);
}

// The mean reach around an edge pixel. It is taken against the box or against the ellipse, whichever the edge
// follows there: against the other it has a kink on the diagonals, and its mean would draw a streak.
float EvenReach(const std::vector<Bearing>& edge, int next, int direction) {
    const int count = static_cast<int>(edge.size());
    std::array<float, 2 * kEvenedOut> square, round;
    for (int i = 0; i < 2 * kEvenedOut; ++i) {
        const Bearing& bearing = edge[(next + i + kEvenedOut * (count - 1)) % count];
        square[i] = bearing.reach;
        round[i] = bearing.reach * Slant(bearing.direction) / Slant(direction);
    }
    const auto spread = [](const auto& reaches) {
        return std::ranges::max(reaches) - std::ranges::min(reaches);
    };
    const auto& reaches = spread(square) <= spread(round) ? square : round;
    return std::accumulate(reaches.begin(), reaches.end(), 0.f) / reaches.size();
}

std::vector<float> ReachByDirection(const std::vector<Bearing>& edge) {
    const int count = static_cast<int>(edge.size());
    std::vector<float> reaches(kDirections + 1);
    int next = 0;
    for (int direction = 0; direction <= kDirections; ++direction) {
        while (next < count && edge[next].direction < direction) ++next;
        reaches[direction] = EvenReach(edge, next, direction);
    }
    return reaches;
}

}  // namespace

InwardRays::InwardRays(const CObjSelect& selection, int growth)
    : m_box(selection.GetRect() + (QMargins() + growth)),
      m_growth(growth),
      m_mask(WithoutPinholes(selection)) {
    if (const std::vector<Bearing> edge = CompactEdge(m_mask); edge.empty()) {
        m_distance.emplace(m_mask, growth);
        m_length = ShortestWayLength(m_mask, static_cast<int>(m_distance->Deepest()), growth);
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
    return {mask, std::max(depth, 0.f), m_length};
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

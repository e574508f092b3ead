#include "core/select/smooth_edge.h"

#include <algorithm>
#include <atomic>
#include <span>

#include "core/select/masked.h"

namespace {

// Only feathers have levels below the selected ones; the edge of a letter leaps over them.
bool IsFeathered(const CMaskBitmap& selection) {
    std::atomic<bool> found = false;
    ForEachRow(selection.GetHeight(), [&](int y) {
        const std::span row(selection.GetRow(y), selection.GetWidth());
        if (std::ranges::any_of(row, [](int m) { return m > 0 && m <= 128; })) found = true;
    });
    return found;
}

}  // namespace

SmoothEdge::SmoothEdge(const CMaskBitmap& selection)
    : m_levels(selection.Levels()), m_origin(selection.GetOrigin()), m_feathered(IsFeathered(selection)) {}

int SmoothEdge::FreeAt(int x, int y) const {
    const int column = x - m_origin.x(), row = y - m_origin.y();
    const auto weight = [this](int u, int v) {
        return m_levels.Contains(u, v) ? MaskWeight(m_levels[v][u]) : 0;
    };
    const int own = weight(column, row);
    if (m_feathered || own == 0 || own == 255) return 0;
    int least = own, most = own;
    for (int v = row - 1; v <= row + 1; ++v)
        for (int u = column - 1; u <= column + 1; ++u) {
            least = std::min(least, weight(u, v));
            most = std::max(most, weight(u, v));
        }
    return least == 0 && most == 255 ? std::min(255, 2 * (255 - own)) : 0;
}

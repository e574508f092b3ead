/*
 * Finds the pixels where a hard-edged selection passes from whole to nothing within a 3 x 3
 * neighbourhood. The constructor scans the mask once for low levels, and if there are some, FreeAt
 * answers 0 everywhere. Later changes to the mask don't alter that verdict.
 */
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
    : m_selection(selection), m_feathered(IsFeathered(selection)) {}

int SmoothEdge::FreeAt(int x, int y) const {
    const auto weight = [this](int u, int v) { return MaskWeight(m_selection.ValueAt(u, v)); };
    const int own = weight(x, y);
    if (m_feathered || own == 0 || own == 255) return 0;
    int least = own, most = own;
    for (int v = y - 1; v <= y + 1; ++v)
        for (int u = x - 1; u <= x + 1; ++u) {
            least = std::min(least, weight(u, v));
            most = std::max(most, weight(u, v));
        }
    // With own = 200, 2 * 55 = 110 is returned; from 127 down the doubled rest passes 255 and is
    // capped.
    return least == 0 && most == 255 ? std::min(255, 2 * (255 - own)) : 0;
}

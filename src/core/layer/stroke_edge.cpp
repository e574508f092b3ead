#include "core/layer/stroke_edge.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "core/layer/lay_rows.h"
#include "core/select/smooth_edge.h"

namespace {

constexpr int kSelected = 126;  // above it, as the selection finds its edge

// Lowers `squares` to those of the distances from a pixel that lies `above` rows beside the first of them.
VEMO_WIDE void Approach(int* squares, int first, int count, int above) {
    for (int i = 0; i < count; ++i)
        squares[i] = std::min(squares[i], (first + i) * (first + i) + above * above);
}

// For `count` pixels of a row of the mask, the square of the distance to the nearest edge pixel; at least
// that of `reach` where it is further.
std::vector<int> EdgeDistances(const std::vector<QPoint>& edge, QPoint from, int count, int reach) {
    // First the nearest edge pixel of each column, then the nearest of those.
    std::vector<int> upright(count + 2 * reach, reach), squares(count, reach * reach);
    for (auto p = std::ranges::upper_bound(edge, from.y() - reach, {}, &QPoint::y);
         p != edge.end() && p->y() < from.y() + reach; ++p)
        if (const int column = p->x() - from.x() + reach; column >= 0 && column < std::ssize(upright))
            upright[column] = std::min(upright[column], std::abs(p->y() - from.y()));
    for (int x = -reach; x < count + reach; ++x) {
        const int first = std::max(0, x - reach), end = std::min(count, x + reach);
        if (upright[x + reach] < reach && first < end)
            Approach(&squares[first], first - x, end - first, upright[x + reach]);
    }
    return squares;
}

}  // namespace

void StrokeEdge(QImage& picture, const CObjSelect& selection, const EdgeStroke& stroke) {
    const int outer = stroke.place == EdgeStroke::Inside    ? 0
                      : stroke.place == EdgeStroke::Centred ? stroke.width / 2
                                                            : stroke.width;
    // Edge pixels are selected ones, so the line reaches a pixel further from them on the outside.
    const int inward = stroke.width - outer, outward = outer + 1, reach = std::max(inward, outward);
    const SmoothEdge smooth(selection);
    const auto line = [&](int x, int y, int count, QRgb* colors) {
        const std::vector<int> squares =
            EdgeDistances(selection.EdgePixels(), QPoint(x, y) - selection.GetOrigin(), count, reach);
        std::fill_n(colors, count, 0);
        for (int i = 0; i < count; ++i) {
            if (squares[i] >= reach * reach) continue;
            const int limit = selection.ValueAt(x + i, y) > kSelected ? inward : outward;
            const int coverage = ClampToByte(255 * (limit - std::sqrt(squares[i])));
            colors[i] = WithAlpha(stroke.color, std::max(coverage, smooth.FreeAt(x + i, y)));
        }
    };
    LayRows(picture, selection.GetRect().adjusted(-outer, -outer, outer, outer), CObjSelect(),
            {.mode = stroke.mode, .opacity = PercentToByte(stroke.opacity)}, line);
}

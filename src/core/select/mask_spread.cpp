// Moving the edges of masks. Each pixel takes the highest or the lowest value around it, so that a soft edge
// moves as a whole, with its slope.

#include <algorithm>
#include <vector>

#include "core/base/rows.h"
#include "core/base/wide.h"
#include "core/select/mask_bitmap.h"

namespace {

// Each place takes what `pick` chooses of itself and its two partners.
template <class Pick>
VEMO_WIDE_CALLS void PickOfThree(uchar* to, const uchar* own, const uchar* a, const uchar* b, int count,
                                 Pick pick) {
    for (int x = 0; x < count; ++x) to[x] = pick(own[x], pick(a[x], b[x]));
}

// What `pick` chooses within `reach` of each pixel that lies at least so far inside the mask's rectangle.
template <class Pick>
CMaskBitmap Sweep(const CMaskBitmap& mask, int reach, MaskCorners corners, Pick pick) {
    CMaskBitmap swept;
    if (!mask.IsValid() || !swept.CreateBlank(mask.GetRect() - (QMargins() + reach))) return swept;
    // A little more than the radius, or single pixels would stick out of the disc's four sides.
    const qint64 disc = qint64(reach) * reach + reach / 2;
    const auto reaches = [=](qint64 x, qint64 y) {
        return y <= reach && (corners == MaskCorners::Square || x * x + y * y <= disc);
    };
    ForEachRow(swept.GetHeight(), [&](int y) {
        // The rows join from the middle outwards, and the line is widened in between: the earlier a row has
        // joined, the further it reaches. Each widening takes a pixel off both ends.
        const int middle = y + reach;
        std::vector<uchar> line(mask.GetRow(middle), mask.GetRow(middle) + mask.GetWidth()), wider(line);
        for (int widened = 0, away = 1;; ++widened) {
            const int count = mask.GetWidth() - 2 * widened;
            for (; reaches(reach - widened, away); ++away) {
                PickOfThree(wider.data(), line.data(), mask.GetRow(middle - away) + widened,
                            mask.GetRow(middle + away) + widened, count, pick);
                line.swap(wider);
            }
            if (widened == reach) break;
            PickOfThree(wider.data(), &line[0], &line[1], &line[2], count - 2, pick);
            line.swap(wider);
        }
        std::copy_n(line.begin(), swept.GetWidth(), swept.GetRow(y));
    });
    return swept;
}

}  // namespace

CMaskBitmap CMaskBitmap::Grown(int amount, MaskCorners corners) const {
    return Sweep(CopyRect(GetRect() + (QMargins() + 2 * amount)), amount, corners,
                 [](uchar a, uchar b) { return std::max(a, b); });
}

CMaskBitmap CMaskBitmap::Shrunk(int amount) const {
    return Sweep(*this, amount, MaskCorners::Round, [](uchar a, uchar b) { return std::min(a, b); });
}

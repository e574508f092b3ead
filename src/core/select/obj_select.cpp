/*
 * Combines shapes into a selection's mask and keeps the edge list and the backup in step with it.
 * Rectangles, ellipses and polygons become masks that pass through CombineWith, which changes the
 * pixels, trims the result and calls Finish. Finish has FindEdge list the edge pixels and, by
 * their number, clears the selection or keeps it. Code that writes the mask directly, as Invert
 * does, has to call Finish itself, or the edge and the backup still describe the old mask.
 */
#include "core/select/obj_select.h"

#include <algorithm>
#include <cstring>

#include "core/base/rows.h"
#include "core/select/shapes.h"

using namespace Qt::Literals::StringLiterals;

void CObjSelect::Clear() {
    Free();
    m_backup.Free();
    m_edge.clear();
    seed = QPoint(-1, -1);
}

void CObjSelect::CombineWith(const CMaskBitmap& shape, Combine mode, bool isRectangle, int selected) {
    if (!IsValid()) mode = Combine::New;
    // An empty shape has nothing to add, subtract or exclude, but with New or Intersect it can
    // leave nothing selected, so those two go on.
    if (!shape.IsValid() && mode != Combine::New && mode != Combine::Intersect) return;
    switch (mode) {
        case Combine::New:
            if (!shape.IsValid()) {
                Clear();
                return;
            }
            static_cast<CMaskBitmap&>(*this) = shape;
            break;
        case Combine::Add:
            if (!Unite(shape)) return;
            break;
        case Combine::Subtract:
            ChangeUnder(shape, [](uchar to, uchar from) -> uchar { return from == 255 ? 0 : to; });
            break;
        case Combine::Intersect: {
            const QRect common = shape.GetRect() & GetRect();
            const CMaskBitmap part = common.isEmpty() ? CMaskBitmap() : CopyRect(common);
            if (!part.IsValid()) {
                // Only a missing overlap clears the selection; when the copy fails although there
                // is one, the old selection stays.
                if (common.isEmpty()) Clear();
                return;
            }
            static_cast<CMaskBitmap&>(*this) = part;
            // With `selected` at 128, an old 200 inside the shape becomes 255 and an old 100
            // becomes 0; a rectangle keeps both as they are.
            ChangeUnder(shape, [=](uchar to, uchar from) -> uchar {
                return from != 255 ? 0 : isRectangle ? to : to >= selected ? 255 : 0;
            });
            break;
        }
        case Combine::Exclude:
            // The mask must reach over the whole shape first, or the shape's pixels outside the
            // old selection could not become selected.
            if (!GrowTo(shape.GetRect())) return;
            ChangeUnder(shape, [=](uchar to, uchar from) -> uchar {
                return from != 255 ? to : to >= selected ? 0 : 255;
            });
            break;
    }
    // What is left may be far smaller than the mask, and resampling and frames go by the mask's size.
    Trim();
    Finish();
}

void CObjSelect::SelectRect(const QRect& rect, Combine mode, const QRect& bounds) {
    CombineWith(RectMask(rect, bounds), mode, true);
}

void CObjSelect::SelectEllipse(const QRect& rect, Combine mode, const QRect& bounds) {
    CombineWith(EllipseMask(rect, bounds), mode);
}

Status CObjSelect::SelectPolygon(const std::vector<QPoint>& points, Combine mode, const QRect& bounds) {
    if (points.size() < 3) return Status::Failed(u"点数太少，无法构成多边形"_s);
    CombineWith(PolygonMask(points, bounds), mode);
    return {};
}

void CObjSelect::Invert(const QSize& layer) {
    if (!IsValid()) return;
    CMaskBitmap whole(QRect(QPoint(0, 0), layer));
    if (!whole.IsValid()) return;
    whole.Fill(255);
    // Only pixels under the old mask are looked at, so the rest of the layer stays at 255. An old
    // 127 becomes 255, an old 128 becomes 0.
    whole.ChangeUnder(*this, [](uchar, uchar selected) -> uchar { return selected < 128 ? 255 : 0; });
    static_cast<CMaskBitmap&>(*this) = whole;
    Trim();
    Finish();
}

void CObjSelect::AddMask(const CMaskBitmap& other) {
    if (IsValid() && other.IsValid()) CombineWith(other, Combine::Add);
}

void CObjSelect::SubtractMask(const CMaskBitmap& other) {
    if (IsValid() && other.IsValid()) CombineWith(other, Combine::Subtract);
}

void CObjSelect::Finish(bool softened) {
    FindEdge();
    // A mask one pixel high and three wide has three edge pixels and goes; one of two by two has
    // four and stays.
    if (m_edge.size() <= 3)
        Clear();
    else if (!softened) {
        // This copies the bitmap part alone. A softening skips it, so the backup still holds the
        // mask from before.
        m_backup = *this;
        seed = QPoint(-1, -1);
    }
}

void CObjSelect::FindEdge() {
    m_edge.clear();
    if (!IsValid()) return;
    const int width = GetWidth(), height = GetHeight();
    const CMaskBitmap& mask = *this;
    std::vector<std::vector<QPoint>> bands(height);  // each band's pixels, at its first row
    // Each band appends only to its own entry, so bands share no list, and joining the entries by
    // first row gives the order from top to bottom.
    ForEachBand(height, [&, width](int first, int end) {
        // Per column, whether the three pixels around this row are selected; nothing is beyond the sides.
        std::vector<uchar> columns(width + 2, 0), found(width);
        // Shifted by one, so that full[-1] and full[width] exist and stay 0: selected pixels in
        // the outermost columns thus always count as edge.
        uchar* const full = columns.data() + 1;
        uchar* const edge = found.data();
        for (int y = first; y < end; ++y) {
            const uchar* here = mask.GetRow(y);
            if (y == 0 || y + 1 == height) {
                for (int x = 0, n = width; x < n; ++x) edge[x] = here[x] > 126;
            } else {
                const uchar* above = mask.GetRow(y - 1);
                const uchar* below = mask.GetRow(y + 1);
                for (int x = 0, n = width; x < n; ++x)
                    full[x] = std::min({above[x], here[x], below[x]}) > 126;
                // A selected pixel is inside only if all nine pixels around and including it are
                // above 126.
                for (int x = 0, n = width; x < n; ++x)
                    edge[x] = (here[x] > 126) & !(full[x - 1] & full[x] & full[x + 1]);
            }
            for (int x = 0; x < width; ++x) {
                // The flags are 0 or 1, so memchr can jump over long stretches without an edge.
                const void* next = std::memchr(edge + x, 1, width - x);
                if (!next) break;
                x = static_cast<int>(static_cast<const uchar*>(next) - edge);
                bands[first].emplace_back(x, y);
            }
        }
    });
    size_t count = 0;
    for (const auto& band : bands) count += band.size();
    m_edge.reserve(count);
    for (const auto& band : bands) m_edge.insert(m_edge.end(), band.begin(), band.end());
}

// Softening, growing, shrinking and framing of a selection.

#include <algorithm>

#include "core/base/rows.h"
#include "core/select/obj_select.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// A plain rectangle is meant to stay one.
MaskCorners CornersOf(const CMaskBitmap& mask) {
    for (int y = 0; y < mask.GetHeight(); ++y)
        if (std::count(mask.GetRow(y), mask.GetRow(y) + mask.GetWidth(), 255) < mask.GetWidth())
            return MaskCorners::Round;
    return MaskCorners::Square;
}

// Whether a command would change any pixel through the mask.
bool SelectsAnything(const CMaskBitmap& mask) {
    for (int y = 0; y < mask.GetHeight(); ++y)
        if (std::any_of(mask.GetRow(y), mask.GetRow(y) + mask.GetWidth(), [](int m) { return m > 128; }))
            return true;
    return false;
}

// How many pixels of an area are wholly selected.
int CountWhole(const CMaskBitmap& selection, const QRect& area) {
    const CMaskBitmap pixels = selection.CopyRect(area);
    int count = 0;
    for (int y = 0; y < pixels.GetHeight(); ++y)
        count += std::count(pixels.GetRow(y), pixels.GetRow(y) + pixels.GetWidth(), 255);
    return count;
}

// Whether it is a rectangle over the whole layer, or all but a rim of it. A softened one is nowhere weaker
// than in its corners.
bool IsWholeLayer(const CMaskBitmap& selection, const QRect& layer, int rim) {
    if (!(selection.GetRect() + (QMargins() + rim)).contains(layer)) return false;
    const CMaskBitmap part = selection.CopyRect(selection.GetRect() & layer);
    const int right = part.GetWidth() - 1, bottom = part.GetHeight() - 1;
    const int weakest = std::min({part.GetPixel(0, 0), part.GetPixel(right, 0), part.GetPixel(0, bottom),
                                  part.GetPixel(right, bottom)});
    const auto isWeaker = [=](uchar m) { return m < weakest; };
    for (int y = 0; y <= bottom; ++y)
        if (std::count_if(part.GetRow(y), part.GetRow(y) + part.GetWidth(), isWeaker) > 0) return false;
    return weakest > 0;
}

// Whether a selection goes on behind an edge of its layer, given as the layer's outermost line there.
bool GoesOnBehind(const QRect& edge, QPoint inward, const CMaskBitmap& selection, int reach) {
    constexpr int kFurtherIn = 8;
    const QRect place = selection.GetRect();
    // A shape that only touches the edge is much wider further in.
    if (!place.intersects(edge.translated(-inward)))
        return 2 * CountWhole(selection, edge) > CountWhole(selection, edge.translated(kFurtherIn * inward));

    // One that was drawn beyond the edge goes on unless it narrows there softly, as an oval does: over a
    // fifth of its size that loses less than three times as many pixels on the way out as it gains on the way
    // in.
    const bool isUpright = inward.x() != 0;
    const QRect line = isUpright ? QRect(edge.left(), place.top(), 1, place.height())
                                 : QRect(place.left(), edge.top(), place.width(), 1);
    const int way = std::min(std::max(kFurtherIn, reach), (isUpright ? place.width() : place.height()) / 5);
    const QRect last = line.translated(-way * inward);
    const int here = CountWhole(selection, line), even = (way + 1) * here;
    const int lost = even - CountWhole(selection, line | last);
    const int gained = CountWhole(selection, line | line.translated(way * inward)) - even;
    return lost == 0 || (lost > 3 * gained && 4 * CountWhole(selection, last) < 3 * here);
}

// The selection together with what the edges of its layer cut off, as far as `reach` pixels behind them.
CMaskBitmap WithPartBehindEdges(const CMaskBitmap& selection, const QRect& layer, int reach) {
    const QRect place = selection.GetRect(), inside = place & layer;
    // Whoever selects everything wants a frame.
    if (inside.isEmpty() || IsWholeLayer(selection, layer, reach)) return selection;
    const auto behind = [&](const QRect& edge, QPoint inward) {
        return GoesOnBehind(edge, inward, selection, reach) ? reach : 0;
    };
    const QRect column(layer.topLeft(), QSize(1, layer.height()));
    const QRect row(layer.topLeft(), QSize(layer.width(), 1));
    const QMargins margins(behind(column, {1, 0}), behind(row, {0, 1}),
                           behind(column.translated(layer.width() - 1, 0), {-1, 0}),
                           behind(row.translated(0, layer.height() - 1), {0, -1}));
    if (margins.isNull()) return selection;
    // The other edges cut nothing off: what was drawn beyond them takes part.
    const QRect drawn(
        QPoint(margins.left() ? inside.left() : place.left(), margins.top() ? inside.top() : place.top()),
        QPoint(margins.right() ? inside.right() : place.right(),
               margins.bottom() ? inside.bottom() : place.bottom()));
    const QRect all = drawn + margins;
    CMaskBitmap whole = selection.CopyRect(place | all);
    if (!whole.IsValid()) return selection;
    whole.Detach();
    ForEachRow(all.height(), [&, left = drawn.left(), right = drawn.right()](int line) {
        // Behind an edge lies whatever is nearest in front of it.
        const int y = all.top() + line, nearest = std::clamp(y, drawn.top(), drawn.bottom());
        const uchar* from = selection.GetRow(nearest - selection.GetOrigin().y()) - selection.GetOrigin().x();
        uchar* to = whole.GetRow(y - whole.GetOrigin().y()) - whole.GetOrigin().x();
        for (int x = all.left(); x < left; ++x) to[x] = std::max(to[x], from[left]);
        for (int x = right + 1; x <= all.right(); ++x) to[x] = std::max(to[x], from[right]);
        if (y != nearest)
            for (int x = left; x <= right; ++x) to[x] = std::max(to[x], from[x]);
    });
    return whole;
}

// Blurs a selection inwards, but not along the edges that cut it off.
void Soften(CMaskBitmap& selection, const QRect& layer, int radius) {
    CMaskBitmap whole = WithPartBehindEdges(selection, layer, radius);
    const bool isCutOff = whole.Image().constBits() != selection.Image().constBits();
    selection.BoxBlurInward(radius);
    if (!isCutOff) return;
    whole.BoxBlurInward(radius);
    // What was drawn beyond the layer keeps its own end there.
    selection.ChangeUnder(whole.CopyRect(selection.GetRect() & layer),
                          [](uchar, uchar inside) { return inside; });
}

// The selection becomes the mask, unless that selects nothing.
void Replace(CObjSelect& selection, const CMaskBitmap& mask) {
    CObjSelect changed;
    changed.CombineWith(mask, Combine::New);
    if (changed.IsValid()) selection = std::move(changed);
}

}  // namespace

Status CObjSelect::Feather(int radius, const QRect& layer) {
    if (!IsValid()) return {};
    const auto tooSmall = [] { return Status::Failed(u"选区宽度或者长度太小，无法完成羽化"_s); };
    const int least = std::max(std::min(radius, 4) * 10, radius + 1);
    if (least > GetWidth() || least > GetHeight()) return tooSmall();
    CObjSelect soft = *this;
    if (m_backup.IsValid()) soft.SetImage(m_backup.Image());
    Soften(soft, layer, radius);
    soft.Finish(true);
    // A wide window leaves nothing of a thin selection.
    if (!SelectsAnything(soft)) return tooSmall();
    *this = std::move(soft);
    return {};
}

void CObjSelect::Unfeather() {
    // Nothing was softened while both masks still share their memory.
    if (!IsValid() || !m_backup.IsValid() || Image().constBits() == m_backup.Image().constBits()) return;
    SetImage(m_backup.Image());
    Finish(true);
}

void CObjSelect::Expand(int amount, const QRect& layer) {
    if (!IsValid() || amount == 0) return;
    Replace(*this, amount > 0 ? Grown(amount, CornersOf(*this))
                              : WithPartBehindEdges(*this, layer, -amount).Shrunk(-amount));
}

void CObjSelect::MakeBorder(int width) {
    if (width < 1 || GetWidth() - width <= 1 || GetHeight() - width <= 1) return;
    // The ring lies half outside the old edge and half inside it.
    const int outward = width / 2;
    CMaskBitmap ring = Grown(outward, CornersOf(*this));
    const CMaskBitmap inner = Shrunk(width - outward);
    if (!ring.IsValid() || !inner.IsValid()) return;
    ring.ChangeUnder(inner, [](uchar to, uchar from) -> uchar { return to - from; });
    Replace(*this, ring);
}

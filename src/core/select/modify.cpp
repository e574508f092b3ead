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

// How far in and out the pixels tell whether a shape narrows towards an edge: fewer miss a frayed end, more
// look too far into the picture.
constexpr int kLeastDepth = 8, kMostDepth = 30;

// Lets each stretch that is selected along an edge go on straight behind it, unless it narrows towards the
// edge at both its ends, as an oval does. `next` leads along the edge, `outward` to what lies behind it.
void GoOnBehind(uchar* edge, int length, qsizetype next, qsizetype outward, int reach) {
    const int depths = std::clamp(reach, kLeastDepth, kMostDepth);
    // How much more is selected in front of a part of the edge or, for -1, how much less behind it: always
    // the most so far, summed up over the depths.
    const auto change = [=](int from, int to, int sign) {
        qint64 sum = 0;
        for (const uchar* here = edge + from * next; here != edge + to * next; here += next)
            for (int depth = 1, most = 0; depth <= depths; ++depth) {
                most = std::max(most, sign * (here[-sign * depth * outward] - *here));
                sum += most;
            }
        return sum;
    };
    const auto find = [=](bool isSelected, int i, int depth = 0) {
        while (i < length && (edge[i * next + depth * outward] > 0) != isSelected) ++i;
        return i;
    };
    const int times = find(true, 0, 1) < length ? 7 : 2;  // less where nothing was drawn beyond the edge
    for (int gap = 0, first = find(true, 0), end; first < length; gap = end, first = find(true, end)) {
        end = find(false, first);
        const int middle = (first + end) / 2;
        const qint64 gained = std::min(change(gap, middle, 1), change(middle, find(true, end), 1));
        if (gained > 0 && change(first, end, -1) <= times * gained) continue;
        for (uchar* here = edge + first * next; here != edge + end * next; here += next)
            for (int depth = 1; depth <= reach; ++depth)
                here[depth * outward] = std::max(here[depth * outward], *here);
    }
}

// The selection together with what the edges of its layer cut off, as far as `reach` pixels behind them.
CMaskBitmap WithPartBehindEdges(const CMaskBitmap& selection, const QRect& layer, int reach) {
    const QRect place = selection.GetRect(), inside = place & layer;
    const bool isCutOff = !inside.isEmpty() && !layer.contains(place + (QMargins() + 1));
    // Whoever selects everything wants a frame.
    if (!isCutOff || IsWholeLayer(selection, layer, reach)) return selection;
    CMaskBitmap whole = selection.CopyRect(place | (inside + (QMargins() + std::max(reach, kMostDepth))));
    if (!whole.IsValid()) return selection;
    whole.Detach();
    const QRect edges = layer.translated(-whole.GetOrigin());
    const int width = whole.GetWidth(), height = whole.GetHeight();
    const qsizetype row = whole.Image().bytesPerLine();
    if (inside.left() == layer.left()) GoOnBehind(whole.GetRow(0) + edges.left(), height, row, -1, reach);
    if (inside.right() == layer.right()) GoOnBehind(whole.GetRow(0) + edges.right(), height, row, 1, reach);
    // These take along what lies behind the corners by now.
    if (inside.top() == layer.top()) GoOnBehind(whole.GetRow(edges.top()), width, 1, -row, reach);
    if (inside.bottom() == layer.bottom()) GoOnBehind(whole.GetRow(edges.bottom()), width, 1, row, reach);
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

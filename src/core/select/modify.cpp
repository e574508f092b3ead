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

// The selection becomes the mask, unless that selects nothing.
void Replace(CObjSelect& selection, const CMaskBitmap& mask) {
    CObjSelect changed;
    changed.CombineWith(mask, Combine::New);
    if (changed.IsValid()) selection = std::move(changed);
}

}  // namespace

Status CObjSelect::Feather(int radius) {
    if (!IsValid()) return {};
    const auto tooSmall = [] { return Status::Failed(u"选区宽度或者长度太小，无法完成羽化"_s); };
    const int least = std::max(std::min(radius, 4) * 10, radius + 1);
    if (least > GetWidth() || least > GetHeight()) return tooSmall();
    CObjSelect soft = *this;
    if (m_backup.IsValid()) soft.SetImage(m_backup.Image());
    soft.BoxBlurInward(radius);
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

void CObjSelect::Expand(int amount) {
    if (!IsValid() || amount == 0) return;
    Replace(*this, amount > 0 ? Grown(amount, CornersOf(*this)) : Shrunk(-amount));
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

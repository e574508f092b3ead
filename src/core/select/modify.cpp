// Softening, growing, shrinking and framing of a selection.

#include <algorithm>

#include "core/base/rows.h"
#include "core/select/obj_select.h"

using namespace Qt::Literals::StringLiterals;

Status CObjSelect::Feather(int radius) {
    if (!IsValid()) return {};
    const auto tooSmall = [] { return Status::Failed(u"选区宽度或者长度太小，无法完成羽化"_s); };
    const int least = std::min(radius, 4) * 10;
    if (least > GetWidth() || least > GetHeight()) return tooSmall();
    CObjSelect soft = *this;
    if (m_backup.IsValid()) soft.SetImage(m_backup.Image());
    soft.BoxBlurInward(radius);
    soft.Finish(true);
    // A wide window leaves nothing of a thin selection.
    if (!soft.IsValid()) return tooSmall();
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
    if (amount == 0 || !Stretch(GetWidth() + 2 * amount, GetHeight() + 2 * amount)) return;
    OffsetOrigin(QPoint(-amount, -amount));
    Finish();
}

void CObjSelect::MakeBorder(int width) {
    if (width < 1 || GetWidth() - width <= 1 || GetHeight() - width <= 1) return;
    // The ring lies half outside the old edge and half inside it.
    const int outward = width / 2;
    CMaskBitmap ring = *this, inner = *this;
    if (!ring.Stretch(GetWidth() + 2 * outward, GetHeight() + 2 * outward) ||
        !inner.Stretch(ring.GetWidth() - 2 * width, ring.GetHeight() - 2 * width))
        return;
    inner.SetOrigin(ring.GetOrigin() + QPoint(width, width));
    ring.ChangeUnder(inner, [](uchar to, uchar from) -> uchar { return std::max(0, to - from); });
    ring.OffsetOrigin(QPoint(-outward, -outward));
    static_cast<CMaskBitmap&>(*this) = ring;
    Finish();
}

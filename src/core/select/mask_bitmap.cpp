/*
 * Allocates, grows, cuts and unites 8-bit masks that carry their own place on the canvas. CopyRect
 * moves the values: GrowTo asks it for a larger rectangle, Trim for a smaller one, and Unite grows
 * first and then merges. A new picture is made aside and replaces the old one only once it exists,
 * so a failed allocation loses no values.
 */
#include "core/select/mask_bitmap.h"

#include <cstring>

#include "core/picture/picture_memory.h"

bool CMaskBitmap::CreateBlank(int width, int height) {
    if (!IsPictureSize(width, height)) return false;
    QImage blank = TakeImage(QSize(width, height), QImage::Format_Grayscale8);
    if (blank.isNull()) return false;
    m_image = std::move(blank);
    Fill(0);
    return true;
}

void CMaskBitmap::Fill(int value) {
    Detach();
    ForEachRow(GetHeight(), [&](int y) { std::memset(GetRow(y), value, GetWidth()); });
}

bool CMaskBitmap::CreateBlank(const QRect& place) {
    if (!CreateBlank(place.width(), place.height())) return false;
    m_origin = place.topLeft();
    return true;
}

void CMaskBitmap::Detach() {
    ::Detach(m_image);
}

bool CMaskBitmap::GrowTo(const QRect& place) {
    // An invalid mask has a null rectangle, which the union ignores, so it becomes `place` filled
    // with 0.
    const QRect whole = GetRect() | place;
    if (IsValid() && whole == GetRect()) return true;
    const CMaskBitmap grown = CopyRect(whole);
    if (!grown.IsValid()) return false;
    *this = grown;
    return true;
}

CMaskBitmap CMaskBitmap::CopyRect(const QRect& place) const {
    if (place == GetRect()) return *this;
    CMaskBitmap part;
    if (!part.CreateBlank(place)) return part;
    const QRect common = place & GetRect();
    ForEachRow(common.height(), [&](int row) {
        const int y = common.top() + row;
        // Canvas columns become columns of each mask: with this mask at x = 10 and `place` at 8,
        // column 0 goes to column 2.
        std::memcpy(part.GetRow(y - place.top()) + common.left() - place.left(),
                    GetRow(y - m_origin.y()) + common.left() - m_origin.x(), common.width());
    });
    return part;
}

void CMaskBitmap::Trim() {
    if (!IsValid()) return;
    const CMaskBitmap& mask = *this;
    const int width = GetWidth(), height = GetHeight();
    const auto isEmpty = [&](int y) {
        const uchar* row = mask.GetRow(y);
        // Comparing the row with itself shifted by one proves all values equal to the first, which
        // is 0.
        return row[0] == 0 && std::memcmp(row, row + 1, width - 1) == 0;
    };
    int top = 0, bottom = height;
    while (top < bottom && isEmpty(top)) ++top;
    // Past this test some row holds a value, so the search from the bottom needs no bound.
    if (top == bottom) {
        Free();
        return;
    }
    while (isEmpty(bottom - 1)) --bottom;
    // The bounds only widen, and each row is searched just outside them: values in columns 3 to 5,
    // then 2 to 4, give left 2 and right 6.
    int left = width, right = 0;
    for (int y = top; y < bottom; ++y) {
        const uchar* row = mask.GetRow(y);
        int x = 0;
        while (x < left && row[x] == 0) ++x;
        left = x;
        for (x = width; x > right && row[x - 1] == 0;) --x;
        right = x;
    }
    const CMaskBitmap tight =
        CopyRect(QRect(m_origin + QPoint(left, top), QSize(right - left, bottom - top)));
    if (tight.IsValid()) *this = tight;
}

bool CMaskBitmap::Unite(const CMaskBitmap& other) {
    if (!other.IsValid()) return true;
    if (!GrowTo(other.GetRect())) return false;
    ChangeUnder(other, [](uchar to, uchar from) -> uchar { return from == 255 ? 255 : to; });
    return true;
}

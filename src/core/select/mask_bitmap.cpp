#include "core/select/mask_bitmap.h"

#include <cstring>

#include "core/image/picture.h"

bool CMaskBitmap::CreateBlank(int width, int height) {
    m_image = QImage();
    if (!IsPictureSize(width, height)) return false;
    m_image = QImage(width, height, QImage::Format_Grayscale8);
    if (m_image.isNull()) return false;
    m_image.fill(0);
    return true;
}

bool CMaskBitmap::CreateBlank(const QRect& place) {
    if (!CreateBlank(place.width(), place.height())) return false;
    m_origin = place.topLeft();
    return true;
}

void CMaskBitmap::Detach() { ::Detach(m_image); }

bool CMaskBitmap::GrowTo(const QRect& place) {
    const QRect whole = GetRect() | place;
    if (IsValid() && whole == GetRect()) return true;
    CMaskBitmap grown = CopyRect(whole);
    if (!grown.IsValid()) return false;
    *this = grown;
    return true;
}

CMaskBitmap CMaskBitmap::CopyRect(const QRect& place) const {
    CMaskBitmap part;
    if (!part.CreateBlank(place)) return part;
    const QRect common = place & GetRect();
    for (int y = common.top(); y <= common.bottom(); ++y)
        std::memcpy(part.GetRow(y - place.top()) + common.left() - place.left(),
                    GetRow(y - m_origin.y()) + common.left() - m_origin.x(), common.width());
    return part;
}

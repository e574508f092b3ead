// Turning and scaling of a selection.

#include "core/select/obj_select.h"

void CObjSelect::Rotate(int degrees) {
    CMaskBitmap turned = *this;
    if (degrees % 360 == 0 || !turned.Rotate(degrees)) return;
    // Half the difference in size keeps the middle in place: a mask 100 wide that becomes 140 wide
    // moves 20 left. Trimming changes the size, so it comes after.
    turned.OffsetOrigin(
        QPoint(GetWidth() / 2 - turned.GetWidth() / 2, GetHeight() / 2 - turned.GetHeight() / 2));
    turned.Trim();
    static_cast<CMaskBitmap&>(*this) = turned;
    Finish();
}

void CObjSelect::ScaleTo(const QRect& place) {
    if (!Stretch(place.width(), place.height())) return;
    SetOrigin(place.topLeft());
    Finish();
}

/*
 * Splits a picture by a selection: one function copies the selected share of each pixel, the other
 * takes it away. Both go through ChangeBox, which pairs pixels with their mask values and leaves
 * the arithmetic to the caller.
 */
#include "core/layer/cut_out.h"

#include "core/layer/lay_rows.h"
#include "core/select/masked.h"

namespace {

// Each pixel of the box becomes `change(pixel, weight of its mask value)`. The picture's corner lies at
// `place` on the layer.
template <class Change>
void ChangeBox(QImage& picture, QPoint place, const CObjSelect& selection, const Change& change) {
    const Rows rows = WriteRows(picture);
    // Clipped to the picture, since the rows are then indexed without further checks. Picture and
    // mask have different origins, hence the two offsets.
    const QRect box = selection.GetRect() & picture.rect().translated(place);
    const QPoint inPicture = box.topLeft() - place, inMask = box.topLeft() - selection.GetOrigin();
    ForEachRow(box.height(), [&](int y) {
        QRgb* pixels = rows[inPicture.y() + y] + inPicture.x();
        const uchar* mask = selection.GetRow(inMask.y() + y) + inMask.x();
        for (int x = 0, width = box.width(); x < width; ++x)
            pixels[x] = change(pixels[x], MaskWeight(mask[x]));
    });
}

}  // namespace

QImage CopySelected(const QImage& picture, const CObjSelect& selection) {
    const QRect box = SelectedArea(picture, selection);
    QImage part = CopyRect(picture, box);
    ChangeBox(part, box.topLeft(), selection, [](QRgb c, int weight) {
        const QRgb color = (c & 0x00ffffff) == 0 ? c | 0x010101 : c;
        // Weight 0 must give plain 0, as the colour may have been raised to (1, 1, 1) above. An
        // alpha of 200 at weight 128 becomes 100.
        return weight == 0 ? 0 : WithAlpha(color, qAlpha(c) * weight / 255);
    });
    return part;
}

void ClearSelected(QImage& picture, const CObjSelect& selection) {
    ChangeBox(picture, {}, selection, [](QRgb c, int weight) {
        // WithAlpha alone would keep the colour bits of a wholly selected pixel.
        return weight == 255 ? 0 : WithAlpha(c, qAlpha(c) * (255 - weight) / 255);
    });
}

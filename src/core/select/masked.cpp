/*
 * Confines changes to a selection by letting the mask decide, pixel by pixel, how much of a result
 * reaches the picture. ApplyMasked runs a change on a copy and ends in WriteBackMasked, while the
 * two paint functions work from a picture kept from before the paint. Positions are pixels of the
 * picture, so the selection's origin is taken off wherever its rows are read.
 */
#include "core/select/masked.h"

#include <QRegion>

bool ApplyMasked(QImage& picture, const CObjSelect& selection, const std::function<void(QImage&)>& change,
                 Scope scope) {
    if (!selection.IsValid() || scope == Scope::Unconfined) {
        change(picture);
        return !picture.isNull();
    }
    const QRect box = selection.GetRect() & picture.rect();
    // A selection wholly beside the picture counts as success, and `change` is not called.
    if (box.isEmpty()) return true;
    const QRect area = scope == Scope::SelectionBox ? box : picture.rect();
    QImage part = CopyRect(picture, area);
    if (part.isNull()) return false;
    change(part);
    // A part of another size no longer matches the mask pixel for pixel, so the picture is left
    // untouched.
    if (part.size() != area.size()) return false;
    WriteBackMasked(picture, selection, part, area.topLeft());
    return true;
}

void WriteBackMasked(QImage& picture, const CObjSelect& selection, const QImage& changed, QPoint place) {
    const QRect area = QRect(place, changed.size()) & picture.rect();
    const QRect box = selection.IsValid() ? area & selection.GetRect() : area;
    const Rows to = WriteRows(picture);
    const ConstRows from = ReadRows(changed);
    ForEachRow(box.height(), [&](int row) {
        const int y = box.top() + row;
        QRgb* now = to[y];
        // Shifted so that the picture's own x is the index: with `place` at x = 20, wanted[20] is
        // the first pixel of the row.
        const QRgb* wanted = from[y - place.y()] - place.x();
        if (!selection.IsValid()) {
            std::copy(wanted + box.left(), wanted + box.right() + 1, now + box.left());
            return;
        }
        const uchar* mask = selection.GetRow(y - selection.GetOrigin().y()) - selection.GetOrigin().x();
        for (int x = box.left(); x <= box.right(); ++x) now[x] = MixPaintByMask(now[x], wanted[x], mask[x]);
    });
}

// Mixes from `before` and not from what the picture holds now, so repeating it over the same part
// doesn't add up the paint. `before` and `painted` are indexed by the picture's coordinates and
// must cover the part.
void WriteBackPaint(QImage& picture, const CObjSelect& selection, const QImage& before, const QImage& painted,
                    const QRect& part) {
    const QRect area = part & picture.rect() & selection.GetRect();
    if (area.isEmpty()) return;
    const Rows to = WriteRows(picture);
    const ConstRows was = ReadRows(before), wanted = ReadRows(painted);
    ForEachRow(area.height(), [&](int row) {
        const int y = area.top() + row;
        const uchar* mask = selection.GetRow(y - selection.GetOrigin().y()) - selection.GetOrigin().x();
        for (int x = area.left(); x <= area.right(); ++x)
            to[y][x] = MixPaintByMask(was[y][x], wanted[y][x], mask[x]);
    });
}

void PutBackUnselected(QImage& painted, const CObjSelect& selection, const QImage& before,
                       const QRect& part) {
    const QRect area = part & painted.rect(), masked = area & selection.GetRect();
    const Rows to = WriteRows(painted);
    const ConstRows was = ReadRows(before);
    // Beside the selection's box there is no mask to read, so those rectangles are restored whole.
    for (const QRect& beside : QRegion(area) - masked)
        for (int y = beside.top(); y <= beside.bottom(); ++y)
            std::copy_n(was[y] + beside.left(), beside.width(), to[y] + beside.left());
    for (int y = masked.top(); y <= masked.bottom(); ++y) {
        const uchar* mask = selection.GetRow(y - selection.GetOrigin().y()) - selection.GetOrigin().x();
        // Nothing is mixed here: a mask value of 128 brings the old pixel back, while 200 leaves
        // the paint at full strength.
        for (int x = masked.left(); x <= masked.right(); ++x)
            to[y][x] = MaskWeight(mask[x]) == 0 ? was[y][x] : to[y][x];
    }
}

/*
 * Asks whether two pictures show the same, or whether one shows anything outside a rectangle, and
 * stops soon after the first hit. LookAlike spreads its rows over bands that share one flag, while
 * ShowsBeside walks its rows in plain order.
 */
#include "core/picture/look_alike.h"

#include <QRegion>
#include <algorithm>
#include <atomic>

#include "core/picture/picture.h"

namespace {

VEMO_WIDE bool RowsDiffer(const QRgb* a, const QRgb* b, int count) {
    QRgb differences = 0;
    // Where both alphas are 0 the colours are skipped; if either is above 0, each differing bit
    // counts, alpha included.
    for (int i = 0; i < count; ++i) differences |= (a[i] | b[i]) >> 24 ? a[i] ^ b[i] : 0;
    return differences != 0;
}

}  // namespace

bool LookAlike(const QImage& a, const QImage& b, const QRect& rect) {
    if (a.constBits() == b.constBits()) return true;
    // Only `a` limits the box, so `b` must cover it too.
    const QRect box = rect & a.rect();
    const ConstRows rowsA = ReadRows(a), rowsB = ReadRows(b);
    std::atomic<bool> differ = false;
    ForEachBand(box.height(), [&](int first, int end) {
        for (int y = box.top() + first; y < box.top() + end && !differ; ++y)
            if (RowsDiffer(rowsA[y] + box.left(), rowsB[y] + box.left(), box.width())) differ = true;
    });
    return !differ;
}

bool ShowsBeside(const QImage& picture, const QRect& inside) {
    const ConstRows rows = ReadRows(picture);
    // `right()` is the last column inside, hence the + 1 for the end pointer.
    for (const QRect& beside : QRegion(picture.rect()) - inside)
        for (int y = beside.top(); y <= beside.bottom(); ++y)
            if (std::any_of(rows[y] + beside.left(), rows[y] + beside.right() + 1,
                            [](QRgb pixel) { return qAlpha(pixel) > 0; }))
                return true;
    return false;
}

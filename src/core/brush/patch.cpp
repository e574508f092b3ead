/*
 * Copies pixels between two places of one picture, with a faded edge when pasting and a pattern on
 * request. Reads come from a copy taken before the first write, so the order of the rows does not
 * matter.
 */
#include "core/brush/patch.h"

#include <algorithm>

#include "core/brush/round_dab.h"
#include "core/picture/mix_colors.h"
#include "core/picture/paint.h"

namespace {

// `kept` of 255 parts of the pixel stay. The rest is laid as paint is, so that it shows on an empty place.
QRgb Pasted(QRgb pixel, QRgb pasted, int kept) {
    if (qAlpha(pixel & pasted) == 255) return MixColorsRoundedBack(pasted, pixel, kept);
    // With 55 parts kept and a pasted alpha of 128, the paint is laid at 200 * 128 / 255 = 100.
    return LayPaint(pixel, pasted, (255 - kept) * qAlpha(pasted) / 255);
}

QRgb WithPattern(QRgb pixel, const QImage& pattern, QPoint at, int weight) {
    // A tip 40 wide repeats its columns 10 to 29.
    const auto tiled = [](int i, int size) { return i % std::max(1, size / 2) + size / 4; };
    const QRgb tile = PixelOf(pattern, {tiled(at.x(), pattern.width()), tiled(at.y(), pattern.height())});
    if (qRed(tile) == 0 || qGreen(tile) == 0 || qBlue(tile) == 0) return pixel;
    // The pattern gets 5 of 255 parts at weight 0 and 65 at weight 255.
    return WithAlphaOf(MixColorsRoundedBack(tile, pixel, 250 - weight * 60 / 255), pixel);
}

}  // namespace

void ApplyPatch(QImage& picture, const Patch& patch) {
    const QImage before = picture;  // the two places may overlap
    const Rows rows = WriteRows(picture);
    const QPoint dropped = patch.shape.GetOrigin();
    // Counted from the shape's origin, so that one `at` serves both places and neither leaves the
    // picture.
    const QRect area = QRect(QPoint(0, 0), patch.shape.GetRect().size()) &
                       picture.rect().translated(-dropped) & picture.rect().translated(-patch.outlined);
    ForEachRow(area.height(), [&](int row) {
        for (QPoint at(area.left(), area.top() + row); at.x() <= area.right(); ++at.rx()) {
            if (patch.shape.GetPixel(at.x(), at.y()) < 128) continue;
            // Only the inner half of the feathering counts: 128 gives 0, 192 gives 128 and 255
            // gives 254.
            const int inward = ClampToByte(2 * patch.soft.GetPixel(at.x(), at.y()) - 256);
            // When mending, this steers the pattern alone; the pixel is copied whole.
            const int weight = patch.strength * (patch.mendsOutline ? inward : 255 - inward) / 255;
            QRgb pixel = PixelOf(before, dropped + at);
            if (!patch.mendsOutline)
                if (const auto pasted = VisiblePixel(before, patch.outlined + at))
                    pixel = Pasted(pixel, *pasted, weight);
            if (!patch.pattern.isNull()) pixel = WithPattern(pixel, patch.pattern, at, weight);
            const QPoint to = (patch.mendsOutline ? patch.outlined : dropped) + at;
            rows[to.y()][to.x()] = pixel;
        }
    });
}

/*
 * Narrows each row from both ends to what differs from the background, then unites these spans and
 * gives back the sides that are not to be cut.
 */
#include "core/transform/trim.h"

#include <vector>

#include "core/picture/picture.h"

QRect TrimmedRect(const QImage& picture, const TrimOptions& options) {
    const ConstRows rows = ReadRows(picture);
    const int width = rows.Width(), height = rows.Height();
    const auto seen = [](QRgb color) { return qAlpha(color) == 0 ? 0 : color; };
    const QRgb background = options.background == TrimOptions::Transparent ? 0
                            : options.background == TrimOptions::TopLeftColor
                                ? seen(rows[0][0])
                                : seen(rows[height - 1][width - 1]);
    // One slot for each row, so rows can be searched independently; a row of pure background
    // leaves its slot null, which adds nothing to the union.
    std::vector<QRect> ofRows(height);
    ForEachRow(height, [&](int y) {
        int first = 0, end = width;
        while (first < end && seen(rows[y][first]) == background) ++first;
        while (first < end && seen(rows[y][end - 1]) == background) --end;
        if (first < end) ofRows[y] = QRect(first, y, end - first, 1);
    });
    QRect content;
    for (const QRect& row : ofRows) content |= row;
    // Must come before the sides are moved out, or an empty result could grow into a rectangle.
    if (content.isEmpty()) return {};
    if (!options.left) content.setLeft(0);
    if (!options.top) content.setTop(0);
    if (!options.right) content.setRight(width - 1);
    if (!options.bottom) content.setBottom(height - 1);
    return content;
}

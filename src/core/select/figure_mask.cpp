/*
 * Compares each pixel with the bottom left one, notes the bounds of those that differ, and returns
 * that part of the mask with its origin moved to 0, 0.
 */
#include "core/select/figure_mask.h"

#include <algorithm>
#include <cstdlib>

#include "core/picture/picture.h"

namespace {

constexpr int kMargin = 5;

// Every channel must differ, so that a coloured shadow on the ground is no part of the figure.
bool IsFigure(QRgb color, QRgb ground) {
    constexpr int kLeast = 40;
    // On white ground, pure red differs by 0 in its red channel and is therefore left out.
    return std::abs(qRed(color) - qRed(ground)) > kLeast &&
           std::abs(qGreen(color) - qGreen(ground)) > kLeast &&
           std::abs(qBlue(color) - qBlue(ground)) > kLeast;
}

}  // namespace

CMaskBitmap FigureMask(const QImage& picture) {
    CMaskBitmap mask(picture.rect());
    if (!mask.IsValid()) return mask;
    const ConstRows rows = ReadRows(picture);
    const QRgb ground = rows[picture.height() - 1][0];
    // Begins inside out, so that the first figure pixel sets both corners; a `last` still at -1
    // means there was none.
    QPoint first(picture.width(), picture.height()), last(-1, -1);
    for (int y = 0; y < picture.height(); ++y) {
        uchar* row = mask.GetRow(y);
        for (int x = 0; x < picture.width(); ++x) {
            if (!IsFigure(rows[y][x], ground)) continue;
            row[x] = 255;
            first = {std::min(first.x(), x), std::min(first.y(), y)};
            last = {std::max(last.x(), x), std::max(last.y(), y)};
        }
    }
    if (last.x() < 0) return {};
    const QPoint margin(kMargin, kMargin);
    // Both corners are inclusive: a figure from 10 to 19 is copied from 5 to 23.
    CMaskBitmap figure = mask.CopyRect(QRect(first - margin, last + margin - QPoint(1, 1)));
    figure.SetOrigin({0, 0});
    return figure;
}

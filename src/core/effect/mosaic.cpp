/*
 * Reworks a picture in place, in blocks counted from its bottom left corner. The mosaic reads a
 * whole tile before it writes the mean back, so it needs no copy. The glass blocks fetch pixels
 * from elsewhere in the picture: two tables say which column and row each pixel shows, and a copy
 * keeps the old pixels readable meanwhile.
 */
#include "core/effect/mosaic.h"

#include <algorithm>
#include <vector>

#include "core/picture/pixel_pass.h"

void MosaicImage(QImage& picture, int width, int height) {
    if (picture.isNull()) return;
    width = std::clamp(width, 1, picture.width());
    height = std::clamp(height, 1, picture.height());
    const Rows rows = WriteRows(picture).FromBottom();
    // Rounded up, so that left-over rows get a tile too: 10 rows at height 4 give (10 + 3) / 4 = 3
    // tile rows, the last one 2 high.
    ForEachRow((rows.Height() + height - 1) / height,
               [&](int tileRow) {
                   const int top = tileRow * height, bottom = std::min(top + height, rows.Height());
                   for (int left = 0; left < rows.Width(); left += width) {
                       const int right = std::min(left + width, rows.Width());
                       qint64 red = 0, green = 0, blue = 0;
                       for (int y = top; y < bottom; ++y) {
                           for (int x = left; x < right; ++x) {
                               red += qRed(rows[y][x]);
                               green += qGreen(rows[y][x]);
                               blue += qBlue(rows[y][x]);
                           }
                       }
                       const qint64 area = static_cast<qint64>(right - left) * (bottom - top);
                       const QRgb mean = qRgb(static_cast<int>(red / area), static_cast<int>(green / area),
                                              static_cast<int>(blue / area));
                       for (int y = top; y < bottom; ++y)
                           for (int x = left; x < right; ++x) rows[y][x] = WithAlphaOf(mean, rows[y][x]);
                   }
               },
               1);
}

namespace {

// Where each place along a side of the picture looks. Blocks are centred on 0, size, 2 size …, and a place k
// beside its centre shows what lies 2 k beside it.
std::vector<int> GlassPlaces(int count, int size) {
    std::vector<int> places(count);
    for (int i = 0; i < count; ++i) {
        // With size 4, places 2 to 5 have centre 4 and look at 0, 2, 4 and 6. Odd sizes can fall
        // below 0, hence the floor: place 2 of size 5 gives 4 - 5 = -1. Size 1 would give i - 1
        // and shift the picture, so it bypasses the formula.
        const int center = (i + size - size / 2) / size * size;
        places[i] = size < 2 ? i : std::max(0, 2 * i - center);
    }
    return places;
}

}  // namespace

void GlassBlocksImage(QImage& picture, int width, int height, GlassAlpha alpha) {
    if (picture.isNull()) return;
    const std::vector<int> columns = GlassPlaces(picture.width(), std::max(1, width));
    const std::vector<int> places = GlassPlaces(picture.height(), std::max(1, height));
    const QImage before = picture;
    const ConstRows from = ReadRows(before).FromBottom();
    const Rows to = WriteRows(picture).FromBottom();
    ForEachRow(to.Height(), [&](int y) {
        const QRgb* source = from[std::min(places[y], from.Height() - 1)];
        for (int x = 0; x < to.Width(); ++x) {
            // Near the far sides the tables can point outside: rows are held at the last one,
            // while such columns leave the pixel as it was.
            if (columns[x] >= to.Width()) continue;
            const QRgb shown = source[columns[x]];
            to[y][x] = alpha == GlassAlpha::Stays ? WithAlphaOf(shown, to[y][x]) : shown;
        }
    });
}

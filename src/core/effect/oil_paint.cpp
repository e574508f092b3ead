/*
 * Turns the picture into a field of grey levels, lets ForEachMajority find a place with the
 * commonest level for each point, and copies the colour there from the unchanged picture. Rows
 * count from the bottom throughout, so a window that extends to higher row numbers reaches
 * upwards. The smoothed variant runs a box mean over the finished result.
 */
#include "core/effect/oil_paint.h"

#include <algorithm>
#include <vector>

#include "core/effect/majority.h"
#include "core/picture/box_mean.h"
#include "core/picture/picture.h"

void OilPaintImage(QImage& picture, int width, int height) {
    if (picture.isNull()) return;
    const QImage before = picture;
    const ConstRows from = ReadRows(before).FromBottom();
    const Rows to = WriteRows(picture).FromBottom();
    const int wide = picture.width();

    std::vector<uchar> grays(static_cast<size_t>(wide) * picture.height());
    const RowsOf<uchar> levels(grays.data(), wide, wide, picture.height());
    ForEachRow(picture.height(), [&](int y) {
        std::transform(from[y], from[y] + wide, levels[y],
                       [](QRgb c) { return static_cast<uchar>(MeanGrey(c)); });
    });
    ForEachMajority({grays.data(), wide, wide, picture.height()}, {width, height},
                    [&](int y, const int* places) {
                        for (int x = 0; x < wide; ++x) to[y][x] = from[places[x] / wide][places[x] % wide];
                    });
}

void OilPaintSmoothImage(QImage& picture, int width, int height, int smooth) {
    OilPaintImage(picture, width, height);
    if (smooth < 2) return;
    BoxWindow window = BoxWindow::Square(smooth, Edge::Inside);
    // Left and above add up to smooth - 1. With an even size, such as 4, that sum is odd, so the
    // two sides differ by at least one pixel.
    window.above = smooth - 1 - window.left;
    picture = BoxMean(picture, window);
}

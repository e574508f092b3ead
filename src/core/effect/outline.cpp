/*
 * Two treatments of edges, each of which finds them in one image and writes to another. The
 * retouching looks for colour jumps in a smoothed copy but recolours the sharp picture. The
 * defringing looks for visible pixels beside transparent ones, widens them along the rows into
 * flags, and then widens the flags across the rows while clearing.
 */
#include "core/effect/outline.h"

#include <algorithm>
#include <vector>

#include "core/color/color_match.h"
#include "core/color/color_triple.h"
#include "core/effect/convolve.h"
#include "core/picture/box_mean.h"
#include "core/picture/picture.h"

namespace {

QImage Smoothed(const QImage& picture) {
    QImage smooth = picture;
    // The weights add up to 4 + 12 + 20 + 12 + 4 = 52, the number that follows them; change one
    // only together with the other.
    ConvolveImage(smooth, {5,
                           {0, 1, 2, 1, 0,  //
                            1, 3, 4, 3, 1,  //
                            2, 4, 8, 4, 2,  //
                            1, 3, 4, 3, 1,  //
                            0, 1, 2, 1, 0},
                           52,
                           0});
    BoxBlur(smooth, 8, 8);
    return smooth;
}

QRgb Retouched(QRgb p, const OutlineRetouch& retouch) {
    QRgb result = BlendColor(retouch.mode, p, p, 255 - retouch.strength);
    // Skipped when nothing is added, which spares the trip to HSV and back. The triple has no
    // alpha, so that of the original pixel is put back at the end.
    if (retouch.hue != 0 || retouch.saturation != 0 || retouch.value != 0) {
        const CColorTriple hsv = CColorTriple::Of(result).RgbToHsv();
        result = CColorTriple{hsv.r + retouch.hue, hsv.g + retouch.saturation, hsv.b + retouch.value}
                     .HsvToRgb()
                     .ToRgb(qAlpha(p));
    }
    // Flips the three colour bytes and leaves alpha: 0xff102030 becomes 0xffefdfcf.
    return retouch.invert ? result ^ 0x00ffffff : result;
}

}  // namespace

void RetouchOutline(QImage& picture, const OutlineRetouch& retouch) {
    if (picture.isNull()) return;
    const QImage smooth = Smoothed(picture);
    const ConstRows soft = ReadRows(smooth);
    const Rows rows = WriteRows(picture);
    ForEachRow(rows.Height(), [&](int y) {
        const QRgb* row = soft[y];
        for (int x = 0; x < rows.Width(); ++x) {
            if (qAlpha(row[x]) == 0) continue;
            for (const int n : {x - 1, x + 1}) {
                if (n < 0 || n >= rows.Width() || qAlpha(row[n]) == 0 || IsColorSimilar(row[x], row[n], 7))
                    continue;
                // Reads the picture again for the second neighbour, so the second pass builds on
                // the first; two plain inversions cancel out.
                rows[y][x] = Retouched(rows[y][x], retouch);
            }
        }
    });
}

void DefringeImage(QImage& picture, int radius) {
    if (picture.isNull() || radius < 0) return;
    const QImage before = picture;
    const ConstRows from = ReadRows(before);
    const Rows to = WriteRows(picture);
    const int width = to.Width(), height = to.Height();

    // Rows of flags: whether the square of an edge pixel in that row covers the column.
    std::vector<uchar> covered(static_cast<size_t>(width) * height);
    ForEachRow(height, [&](int y) {
        uchar* flags = &covered[static_cast<size_t>(y) * width];
        const auto isClear = [&](int x) {
            if (x < 0 || x >= width || y == 0 || y == height - 1) return true;
            return qAlpha(from[y - 1][x]) == 0 || qAlpha(from[y][x]) == 0 || qAlpha(from[y + 1][x]) == 0;
        };
        // Spares writing overlaps twice: with radius 2, an edge pixel at 5 flags 3 to 7, and one
        // at 6 then adds only 8.
        int flagged = 0;  // columns below this one have their flag
        for (int x = 0; x < width; ++x) {
            if (qAlpha(from[y][x]) == 0 || !(isClear(x - 1) || isClear(x) || isClear(x + 1))) continue;
            const int end = std::min(width, x + radius + 1);
            for (int i = std::max(flagged, x - radius); i < end; ++i) flags[i] = 1;
            flagged = end;
        }
    });
    // Needs the flags of all rows within the radius, so it can't be merged into the pass above.
    // Each turn writes only its own row.
    ForEachRow(height, [&](int y) {
        for (int j = std::max(0, y - radius); j <= std::min(height - 1, y + radius); ++j) {
            const uchar* flags = &covered[static_cast<size_t>(j) * width];
            for (int x = 0; x < width; ++x)
                if (flags[x]) to[y][x] = 0;
        }
    });
}

#include "core/blend/scatter.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "core/base/random.h"
#include "core/image/pixel_pass.h"

namespace {

// Every pixel takes one of the `width` x `height` pixels that begin `left` columns and `below` rows before
// it.
void TakeNeighbours(QImage& picture, int width, int height, int left, int below, Random& random) {
    const QImage before = picture;
    const ConstRows from = ReadRows(before).FromBottom();
    const Rows to = WriteRows(picture).FromBottom();
    const Random seed = random;
    random.Next();
    ForEachRow(to.Height(), [&](int y) {
        Random chance = seed.ForRow(y);
        for (int x = 0; x < to.Width(); ++x) {
            const int sx = x - left + chance.Below(width);
            const int sy = y - below + chance.Below(height);
            to[y][x] = from[std::clamp(sy, 0, to.Height() - 1)][std::clamp(sx, 0, to.Width() - 1)];
        }
    });
}

}  // namespace

void DiffuseImage(QImage& picture, int size, Random& random) {
    if (size < 3 || picture.isNull()) return;
    TakeNeighbours(picture, size, size, size / 2, size / 2, random);
}

void JitterImage(QImage& picture, int width, int height, Random& random) {
    if ((width < 2 && height < 2) || picture.isNull()) return;
    TakeNeighbours(picture, width, height, 0, 0, random);
}

void SprayImage(QImage& picture, int width, int height, Random& random) {
    if (width < 2 || height < 2 || picture.isNull()) return;
    const Rows rows = WriteRows(picture).FromBottom();

    // The weight of the colour at each place of a disc: whole in the middle, none at the radius.
    const int radius = std::min(width, height), extent = radius - 2, side = 2 * extent + 1;
    std::vector<int> weights(static_cast<size_t>(side) * side);
    for (int y = -extent; y <= extent; ++y) {
        for (int x = -extent; x <= extent; ++x) {
            const int distance = static_cast<int>(std::sqrt(x * x + y * y));
            if (distance <= extent)
                weights[(y + extent) * side + x + extent] =
                    255 - (distance * 255 + radius - 2) / (radius - 1);
        }
    }
    const auto lay = [&](QRgb color, int cx, int cy) {
        for (int y = std::max(0, cy - extent); y <= std::min(rows.Height() - 1, cy + extent); ++y) {
            const int* weight = &weights[(y - cy + extent) * side];
            QRgb* row = rows[y];
            for (int x = std::max(0, cx - extent); x <= std::min(rows.Width() - 1, cx + extent); ++x) {
                const int w = weight[x - cx + extent];
                const auto mix = [w](int v, int c) { return (v * (255 - w) + c * w) / 255; };
                row[x] = qRgba(mix(qRed(row[x]), qRed(color)), mix(qGreen(row[x]), qGreen(color)),
                               mix(qBlue(row[x]), qBlue(color)), qAlpha(row[x]));
            }
        }
    };

    // A disc covers those laid before it, so they cannot all be laid at once. Each line of discs is cut into
    // pieces longer than a disc reaches: a piece then waits only for the one before it and, in the lines
    // below, for its neighbours. Pieces with the same 2 * line + piece never meet.
    const int stepX = width / 2, stepY = height / 2;
    const int columns = (rows.Width() + stepX - 1) / stepX, lines = (rows.Height() + stepY - 1) / stepY;
    const int length = std::max((width + 2 * radius) / stepX + 1, columns / 32 + 1);
    const int pieces = (columns + length - 1) / length;
    const Random seed = random;
    random.Next();
    for (int front = 0; front <= 2 * (lines - 1) + pieces - 1; ++front) {
        const int first = std::max(0, (front - pieces + 2) / 2), last = std::min(lines - 1, front / 2);
        ForEachRow(
            last - first + 1,
            [&](int i) {
                const int line = first + i, piece = front - 2 * line;
                Random chance = seed.ForRow(line * pieces + piece);
                const int y = line * stepY;
                for (int column = piece * length; column < std::min(columns, (piece + 1) * length);
                     ++column) {
                    const int x = column * stepX;
                    const int cx = std::min(x + chance.Below(width), rows.Width() - 1);
                    const int cy = std::min(y + chance.Below(height), rows.Height() - 1);
                    lay(rows[y][x], cx, cy);
                }
            },
            1);
    }
}

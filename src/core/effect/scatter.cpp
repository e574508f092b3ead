#include "core/effect/scatter.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "core/base/random.h"
#include "core/base/wide.h"
#include "core/picture/picture.h"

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

// Moves each byte towards another by its own weight.
VEMO_WIDE void MixWeighted(uchar* to, const uchar* bytes, const uchar* weights, int count) {
    for (int i = 0; i < count; ++i)
        to[i] = static_cast<uchar>(static_cast<quint16>(to[i] * (255 - weights[i]) + bytes[i] * weights[i]) /
                                   255);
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
    // A disc that took its colour from earlier discs would hand it on across the whole picture.
    const QImage before = picture;
    const ConstRows from = ReadRows(before).FromBottom();
    const Rows rows = WriteRows(picture).FromBottom();

    // The weight of the colour at each place of a disc: whole in the middle, none at the radius and for
    // alpha.
    const int radius = std::min(width, height), extent = radius - 2, side = 2 * extent + 1;
    std::vector<QRgb> weights(static_cast<size_t>(side) * side);
    for (int y = -extent; y <= extent; ++y) {
        for (int x = -extent; x <= extent; ++x) {
            const int distance = static_cast<int>(std::sqrt(x * x + y * y));
            if (distance > extent) continue;
            const int weight = 255 - (distance * 255 + radius - 2) / (radius - 1);
            weights[(y + extent) * side + x + extent] = qRgba(weight, weight, weight, 0);
        }
    }
    const auto lay = [&](const std::vector<QRgb>& colors, int cx, int cy) {
        const int left = std::max(0, cx - extent), right = std::min(rows.Width() - 1, cx + extent);
        for (int y = std::max(0, cy - extent); y <= std::min(rows.Height() - 1, cy + extent); ++y) {
            const QRgb* weight = &weights[(y - cy + extent) * side + left - cx + extent];
            MixWeighted(reinterpret_cast<uchar*>(rows[y] + left),
                        reinterpret_cast<const uchar*>(colors.data()), reinterpret_cast<const uchar*>(weight),
                        4 * (right - left + 1));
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
                std::vector<QRgb> colors(side);
                const int y = line * stepY;
                for (int column = piece * length; column < std::min(columns, (piece + 1) * length);
                     ++column) {
                    const int x = column * stepX;
                    const int cx = std::min(x + chance.Below(width), rows.Width() - 1);
                    const int cy = std::min(y + chance.Below(height), rows.Height() - 1);
                    std::ranges::fill(colors, from[y][x]);
                    lay(colors, cx, cy);
                }
            },
            1);
    }
}

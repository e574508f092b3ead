/*
 * Builds each new row from sums of shifted, weighted source rows, one weight at a time across the
 * whole width. It reads from a copy of the picture, so rows already written don't feed into later
 * ones.
 */
#include "core/effect/convolve.h"

#include <algorithm>

#include "core/base/wide.h"
#include "core/picture/picture.h"

namespace {

VEMO_WIDE void AddWeighted(const QRgb* source, int weight, int* red, int* green, int* blue, int count) {
    for (int x = 0; x < count; ++x) {
        red[x] += weight * qRed(source[x]);
        green[x] += weight * qGreen(source[x]);
        blue[x] += weight * qBlue(source[x]);
    }
}

}  // namespace

void ConvolveImage(QImage& picture, const ConvolveKernel& kernel) {
    // With an even size the extra neighbour lies to the left and below: size 4 reaches from -2 to
    // 1.
    const int size = kernel.size, before = size / 2;
    // A kernel with too few weights leaves the picture as it was.
    if (picture.isNull() || size < 1 || kernel.weights.size() < static_cast<size_t>(size) * size) return;
    const QImage old = picture;
    const ConstRows from = ReadRows(old).FromBottom();
    const Rows to = WriteRows(picture).FromBottom();
    const int width = to.Width();

    ForEachBand(to.Height(), [&](int first, int end) {
        // The sums of a row, channel by channel, and the rows it reads, lengthened by their end pixels.
        std::vector<int> sums(static_cast<size_t>(width) * 3);
        // Room for `before` pixels on the left and `size - before` on the right, enough for the
        // largest shift, `size - 1`.
        std::vector<QRgb> line(width + size);
        for (int y = first; y < end; ++y) {
            std::ranges::fill(sums, 0);
            int *red = sums.data(), *green = red + width, *blue = green + width;
            for (int j = 0; j < size; ++j) {
                const QRgb* row = from[std::clamp(y + j - before, 0, to.Height() - 1)];
                std::fill_n(line.begin(), before, row[0]);
                std::copy_n(row, width, line.begin() + before);
                std::fill(line.begin() + before + width, line.end(), row[width - 1]);
                for (int i = 0; i < size; ++i) {
                    const int weight = kernel.weights[j * size + i];
                    // Starting at `i` pairs pixel x with its neighbour at x + i - before.
                    if (weight != 0) AddWeighted(line.data() + i, weight, red, green, blue, width);
                }
            }
            const int divisor = kernel.divisor == 0 ? 1 : kernel.divisor;
            // Division drops the fraction towards zero before the offset is added: -7 / 2 + 128 is
            // 125. Clamping comes last, so negative sums can still be lifted into range.
            const auto result = [&](int sum) { return ClampToByte(kernel.offset + sum / divisor); };
            for (int x = 0; x < width; ++x)
                to[y][x] = qRgba(result(red[x]), result(green[x]), result(blue[x]), qAlpha(to[y][x]));
        }
    });
}

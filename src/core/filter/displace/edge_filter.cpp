/*
 * Looks for places darker than their surroundings with a 3 × 3 kernel, eight times the middle less
 * its eight neighbours, and hands each finished row to a callback. ForEachEdgeRow works in bands
 * of rows, pads three rows at a time so that border pixels have neighbours too, and lets FindEdges
 * treat them as plain bytes.
 */
#include "core/filter/displace/edge_filter.h"

namespace {

constexpr int kPixel = sizeof(QRgb);

// The three rows begin one pixel before the first one. The sum is truncated after each sample.
VEMO_WIDE void FindEdges(const uchar* below, const uchar* row, const uchar* above, double gain,
                         uchar* __restrict edges, int count) {
    for (int i = 0; i < count; ++i) {
        int sum = 0;
#pragma GCC unroll 3
        for (int column = 0; column < 3; ++column) {
            // Steps by whole pixels, so each byte meets only bytes of its own channel.
            const int at = i + column * kPixel;
            sum = static_cast<int>(sum - below[at] * gain);
            sum = static_cast<int>(sum + row[at] * (column == 1 ? 8 : -1) * gain);
            sum = static_cast<int>(sum - above[at] * gain);
        }
        // At gain 50 the factor is 4.1: a level of 100 among neighbours of 105 sums to about -164
        // and gives about 91.
        edges[i] = static_cast<uchar>(sum > 0 ? 255 : sum < -255 ? 0 : sum + 255);
    }
}

}  // namespace

void ForEachEdgeRow(const QImage& picture, int gain, const std::function<void(int, const QRgb*)>& row) {
    const ConstRows rows = RowsToRead(picture);
    const int width = rows.Width();
    ForEachThinBand(rows.Height(), [&](int first, int end) {
        // Each band has buffers of its own, reused from row to row, so `edges` holds good only
        // during the callback.
        std::vector<QRgb> room(3 * (width + 2)), edges(width);
        // A row with its ends repeated.
        const auto padded = [&](int y, int slot) {
            const QRgb* from = rows[std::clamp(y, 0, rows.Height() - 1)];
            QRgb* to = &room[slot * (width + 2)];
            to[0] = from[0];
            *std::copy_n(from, width, to + 1) = from[width - 1];
            return reinterpret_cast<const uchar*>(to);
        };
        for (int y = first; y < end; ++y) {
            FindEdges(padded(y - 1, 0), padded(y, 1), padded(y + 1, 2), gain * 8.2 / 100,
                      reinterpret_cast<uchar*>(edges.data()), width * kPixel);
            row(y, edges.data());
        }
    });
}

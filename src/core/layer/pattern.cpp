#include "core/layer/pattern.h"

#include <algorithm>
#include <new>
#include <vector>

#include "core/transform/rescale.h"

namespace {

constexpr int kGap = -1;

// For each of `length` columns or rows, which one of a picture of `stored` it shows when that is stretched to
// `tile`.
std::vector<int> Repeats(int length, int tile, int stored, int gap, int offset) {
    std::vector<int> sources(length, kGap);
    for (int i = 0; i < length;) {
        const qint64 inTile = (i + offset * tile / 100) % tile;
        sources[i] = static_cast<int>((2 * inTile + 1) * stored / (2 * tile));
        i += inTile == 0 ? 1 + gap : 1;
    }
    return sources;
}

}  // namespace

QSize TileSize(const QSize& pattern, int scale) {
    return QSize(pattern.width() * scale / 100, pattern.height() * scale / 100).expandedTo(QSize(1, 1));
}

RowSource PatternRows(const QImage& pattern, const PatternLayout& layout, const QSize& area) {
    // A tile that grows only repeats pixels, and may be far larger than the area: it is never made.
    const QSize size = layout.tile.expandedTo(QSize(1, 1));
    const QImage tile = Rescale(pattern, size.boundedTo(pattern.size()), Resampling::Box);
    if (tile.isNull()) throw std::bad_alloc();
    return [tile, columns = Repeats(area.width(), size.width(), tile.width(), layout.gapX, layout.offsetX),
            rows = Repeats(area.height(), size.height(), tile.height(), layout.gapY, layout.offsetY)](
               int x, int y, int count, QRgb* colors) {
        const int row = rows[rows.size() - 1 - y];
        if (row == kGap) {
            std::fill_n(colors, count, 0);
            return;
        }
        const QRgb* from = ReadRows(tile).FromBottom()[row];
        const int* column = &columns[x];
        for (int i = 0; i < count; ++i) colors[i] = column[i] == kGap ? 0 : from[column[i]];
    };
}

QImage TilePattern(const QImage& pattern, const PatternLayout& layout, const QSize& area) {
    QImage picture = NewPicture(area.width(), area.height());
    const RowSource source = PatternRows(pattern, layout, area);
    const Rows rows = WriteRows(picture);
    ForEachRow(rows.Height(), [&](int y) { source(0, y, rows.Width(), rows[y]); });
    return picture;
}

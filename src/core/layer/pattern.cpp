/*
 * Covers an area with a repeated pattern, either row by row on demand or, by running that same
 * source over a new picture, all at once.
 */
#include "core/layer/pattern.h"

RowSource PatternRows(const QImage& pattern, const PatternLayout& layout, const QSize& area) {
    // The tiles are built once and kept in the source.
    return [tiles = PatternTiles(pattern, layout, area)](int x, int y, int count, QRgb* colors) {
        for (int i = 0; i < count; ++i) colors[i] = tiles.At(x + i, y);
    };
}

QImage TilePattern(const QImage& pattern, const PatternLayout& layout, const QSize& area) {
    QImage picture = NewPicture(area.width(), area.height());
    const RowSource source = PatternRows(pattern, layout, area);
    const Rows rows = WriteRows(picture);
    ForEachRow(rows.Height(), [&](int y) { source(0, y, rows.Width(), rows[y]); });
    return picture;
}

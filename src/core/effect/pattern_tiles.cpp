#include "core/effect/pattern_tiles.h"

#include <algorithm>
#include <new>

#include "core/transform/rescale.h"

namespace {

// For each of `length` columns or rows, the one of a picture of `stored` that lies under its middle when that
// is stretched to `tile`. A tile and its gap repeat.
std::vector<int> ByMiddles(int length, int tile, int stored, int gap, int offset) {
    std::vector<int> sources(length, PatternTiles::kGap);
    for (int i = 0; i < length; ++i) {
        const qint64 place = (i + offset * tile / 100) % (tile + gap);
        if (place < tile) sources[i] = static_cast<int>((2 * place + 1) * stored / (2 * tile));
    }
    return sources;
}

// The same by its first edge.
std::vector<int> ByEdges(int length, qint64 tile, int stored, int shift) {
    tile = std::max<qint64>(1, tile);
    std::vector<int> sources(length);
    for (int i = 0; i < length; ++i)
        sources[i] = static_cast<int>((i % tile * stored / tile + shift * stored / 100) % stored);
    return sources;
}

}  // namespace

QSize TileSize(const QSize& pattern, int scale) {
    return QSize(pattern.width() * scale / 100, pattern.height() * scale / 100).expandedTo(QSize(1, 1));
}

PatternTiles::PatternTiles(const QImage& picture, const PatternLayout& layout, const QSize& area) {
    // A tile that grows only repeats pixels, and may be far larger than the area: it is never made.
    const QSize size = layout.tile.expandedTo(QSize(1, 1));
    const QImage tile = Rescale(picture, size.boundedTo(picture.size()), Resampling::Box);
    if (tile.isNull()) throw std::bad_alloc();
    Lay(tile, ByMiddles(area.width(), size.width(), tile.width(), layout.gapX, layout.offsetX),
        ByMiddles(area.height(), size.height(), tile.height(), layout.gapY, layout.offsetY));
}

PatternTiles::PatternTiles(const QImage& picture, const QSize& area, int scale, QPoint shift) {
    const QSize fitted = picture.size().scaled(area, Qt::KeepAspectRatio);
    Lay(picture, ByEdges(area.width(), qint64(fitted.width()) * scale / 100, picture.width(), shift.x()),
        ByEdges(area.height(), qint64(fitted.height()) * scale / 100, picture.height(), shift.y()));
}

void PatternTiles::Lay(const QImage& picture, std::vector<int> columns, std::vector<int> rows) {
    m_picture = picture;
    m_pixels = ReadRows(m_picture).FromBottom();
    m_columns = std::move(columns);
    m_rows = std::move(rows);
    std::ranges::reverse(m_rows);
}

#pragma once

#include <QImage>
#include <vector>

#include "core/picture/picture.h"

struct PatternLayout {
    QSize tile;    // what the picture is scaled to
    int gapX = 0;  // pixels between two tiles
    int gapY = 0;
    int offsetX = 0;  // percent of the tile
    int offsetY = 0;
};

// A picture's size at a scale in percent; never less than a pixel.
QSize TileSize(const QSize& pattern, int scale);

// A picture repeated over an area, from the area's bottom left corner on.
class PatternTiles {
  public:
    // Smoothed where the tile is smaller than the picture. Throws std::bad_alloc, as every change may.
    PatternTiles(const QImage& picture, const PatternLayout& layout, const QSize& area);
    // Never smoothed. At a `scale` of 100 a tile is as large as fits into the area with the picture's
    // proportions; `shift` moves the picture inside each tile, in per cent of its width and height.
    PatternTiles(const QImage& picture, const QSize& area, int scale, QPoint shift = {});

    // Counted from the top left corner of the area; gaps are transparent.
    QRgb At(int x, int y) const {
        return m_rows[y] == kGap || m_columns[x] == kGap ? 0 : m_pixels[m_rows[y]][m_columns[x]];
    }

    static constexpr int kGap = -1;

  private:
    // For each column and row of the area, the one of the picture; rows count from the bottom in both.
    void Lay(const QImage& picture, std::vector<int> columns, std::vector<int> rows);

    QImage m_picture;
    ConstRows m_pixels;
    std::vector<int> m_columns;
    std::vector<int> m_rows;
};

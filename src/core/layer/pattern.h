#pragma once

#include <QImage>

#include "core/layer/lay_rows.h"

// How a picture is repeated over an area, from its bottom left corner on.
struct PatternLayout {
    QSize tile;    // what the picture is scaled to
    int gapX = 0;  // pixels that are left out after the first column of every tile
    int gapY = 0;
    int offsetX = 0;  // percent of the tile
    int offsetY = 0;
};

// A picture's size at a scale in percent; never less than a pixel.
QSize TileSize(const QSize& pattern, int scale);

// The rows of an area that is covered with the pattern; gaps are transparent. Throws std::bad_alloc, as every
// change may.
RowSource PatternRows(const QImage& pattern, const PatternLayout& layout, const QSize& area);

// The same as a picture; null without memory.
QImage TilePattern(const QImage& pattern, const PatternLayout& layout, const QSize& area);

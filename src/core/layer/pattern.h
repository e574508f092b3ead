#pragma once

#include <QImage>

#include "core/effect/pattern_tiles.h"
#include "core/layer/lay_rows.h"

// The rows of an area that is covered with the pattern; gaps are transparent. Throws std::bad_alloc, as every
// change may.
RowSource PatternRows(const QImage& pattern, const PatternLayout& layout, const QSize& area);

// The same as a picture; null without memory.
QImage TilePattern(const QImage& pattern, const PatternLayout& layout, const QSize& area);

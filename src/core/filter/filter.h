#pragma once

#include <QString>
#include <vector>

#include "core/select/mask_bitmap.h"

// What all filters share. Their formulas count rows from the bottom: "above" is y + 1. Without memory they
// end by std::bad_alloc, as a Work expects it.

// A row of one of the lists of a page: what the user reads, and what it does. One without a label is a line
// between two groups.
template <class Function>
struct FilterRow {
    QString label;
    Function* run = nullptr;
};
template <class Function>
using FilterList = std::vector<FilterRow<Function>>;

// Rows from the bottom.
Rows RowsToFilter(QImage& picture);
ConstRows RowsToRead(const QImage& picture);

// A byte for each pixel of a picture, all 0. Its row y belongs to the picture's row y from the bottom.
CMaskBitmap NewLevels(QSize size);

// Which of the bands 0 … `bands` the brightness of a colour lies in; the last one is white's alone.
int EdgeLevel(QRgb color, int bands = 3);

// 255 where a pixel lies in another band than the one to its left or the one below it.
CMaskBitmap FindContours(const QImage& picture, int bands = 3);

// Each of the first `shifts.size()` columns moves down by its shift, in its lowest `height` rows. The top
// row fills the gap.
void ShiftColumns(Rows rows, const std::vector<int>& shifts, int height);
// The same for rows, which move to the left.
void ShiftRows(Rows rows, const std::vector<int>& shifts, int width);

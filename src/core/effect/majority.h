#pragma once

#include <QSize>
#include <functional>

#include "core/picture/picture.h"

// The commonest level in a window beside each point of an 8-bit field. The window lies to the right of the
// point and begins in its row: columns x + 1 … x + width, rows y … y + height - 1. Only places inside the
// field count; a size below 1 counts as 1. Among levels of equal count wins the one that is complete first
// when the rows are read in order, each from its right end.
//
// `row(y, places)` receives, for each x, the place (y * field width + x) of the last such level read, or that
// of the point itself where the window is empty. It runs on any thread.
void ForEachMajority(RowsOf<const uchar> levels, QSize window,
                     const std::function<void(int y, const int* places)>& row);

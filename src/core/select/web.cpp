/*
 * Clears the cells of a net in a copy of the selection, which then replaces the selection.
 */
#include "core/select/web.h"

#include <algorithm>

#include "core/base/rows.h"

void SelectWeb(CObjSelect& selection, QSize cell, int line) {
    if (!selection.IsValid() || cell.isEmpty()) return;
    CMaskBitmap web = selection;
    web.Detach();
    ForEachRow(web.GetHeight(), [&](int y) {
        if (y % cell.height() < line) return;
        uchar* row = web.GetRow(y);
        // Cells 5 wide with lines of 1 lose columns 1 to 4, 6 to 9 and so on.
        for (int x = line; x < web.GetWidth(); x += cell.width())
            std::fill(row + x, row + std::min(x + std::max(0, cell.width() - line), web.GetWidth()), 0);
    });
    selection.CombineWith(web, Combine::New);
}

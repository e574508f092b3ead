/*
 * Common ground of the filters: rows counted from the bottom, blank level bitmaps, brightness
 * bands with their contours, and shifts of columns and rows in place. Failed allocations become
 * std::bad_alloc here, so the callers need no checks of their own.
 */
#include "core/filter/filter.h"

#include <new>

#include "core/filter/color_mix.h"

Rows RowsToFilter(QImage& picture) {
    const Rows rows = WriteRows(picture);
    // Checked after WriteRows, since a QImage that can't get memory for its own copy becomes null.
    if (picture.isNull()) throw std::bad_alloc();
    return rows.FromBottom();
}

ConstRows RowsToRead(const QImage& picture) {
    if (picture.isNull()) throw std::bad_alloc();
    return ReadRows(picture).FromBottom();
}

CMaskBitmap NewLevels(QSize size) {
    CMaskBitmap levels;
    if (!levels.CreateBlank(size.width(), size.height())) throw std::bad_alloc();
    return levels;
}

int EdgeLevel(QRgb color, int bands) {
    // With 3 bands, 84 lies in band 0, 85 in band 1, 254 in band 2 and 255 in band 3.
    return StrongestChannel(color) * bands / 255;
}

namespace {

VEMO_WIDE_CALLS void FindContoursOfRow(const QRgb* row, const QRgb* below, int bands, uchar* found,
                                       int width) {
    const auto level = [bands](QRgb color) { return StrongestChannel(color) * bands / 255; };
    found[0] = level(row[0]) != level(below[0]) ? 255 : 0;
    // A plain | evaluates both sides and so keeps branches out of the loop.
    for (int x = 1; x < width; ++x)
        found[x] = (level(row[x]) != level(row[x - 1])) | (level(row[x]) != level(below[x])) ? 255 : 0;
}

}  // namespace

CMaskBitmap FindContours(const QImage& picture, int bands) {
    const ConstRows rows = RowsToRead(picture);
    CMaskBitmap contours = NewLevels(picture.size());
    ForEachRow(rows.Height(), [&](int y) {
        // The bottom row is compared with itself, so only its left neighbours can mark it.
        FindContoursOfRow(rows[y], rows[std::max(0, y - 1)], bands, contours.GetRow(y), rows.Width());
    });
    return contours;
}

void ShiftColumns(Rows rows, const std::vector<int>& shifts, int height) {
    const int last = rows.Height() - 1;
    ForEachBand(static_cast<int>(shifts.size()), [&](int first, int end) {
        // Works upwards in place: with shifts of 0 or more, each source lies at or above its
        // target and hasn't been overwritten yet.
        for (int y = 0; y < height; ++y)
            for (int x = first; x < end; ++x) rows[y][x] = rows[std::min(shifts[x] + y, last)][x];
    });
}

void ShiftRows(Rows rows, const std::vector<int>& shifts, int width) {
    const int last = rows.Width() - 1;
    ForEachRow(static_cast<int>(shifts.size()), [&](int y) {
        QRgb* row = rows[y];
        // Runs from the left for the same reason. With `last` 9 and a shift of 4, pixel 7 asks for
        // 11 and gets 9.
        for (int x = 0, shift = shifts[y]; x < width; ++x) row[x] = row[std::min(shift + x, last)];
    });
}

#pragma once

#include "core/color/hsv_line.h"
#include "core/filter/filter.h"

// One pixel of an `HsvLine`, for a filter to change. It leaves the hue within 0 … 360, and the others
// within 0 … 255.
struct HsvInLine {
    int& hue;
    int& saturation;
    int& value;
};

// The loop of ChangeHsv.
template <class Change, class Merge>
VEMO_WIDE_CALLS static void ChangeHsvOfRow(QRgb* row, int width, int y, Change change, Merge merge) {
    for (int left = 0; left < width; left += kLine) {
        const int count = std::min(kLine, width - left);
        QRgb* pixels = row + left;
        HsvLine line(pixels, count);
        for (int i = 0; i < count; ++i)
            change(HsvInLine{line.hue[i], line.saturation[i], line.value[i]}, left + i, y);
        QRgb colors[kLine];
        HsvToColors(line.hue, line.saturation, line.value, colors, count);
        for (int i = 0; i < count; ++i) pixels[i] = merge(pixels[i], colors[i]);
    }
}

// For each pixel `change(hsv, x, y)`, while the pixel is as it was; it then becomes `merge(pixel, changed
// colour)`.
template <class Change, class Merge>
void ChangeHsv(QImage& picture, Change&& change, Merge&& merge) {
    const Rows rows = RowsToFilter(picture);
    ForEachRow(rows.Height(), [&](int y) { ChangeHsvOfRow(rows[y], rows.Width(), y, change, merge); });
}

// The same where the changed colour takes the place of the old one; the alpha stays.
template <class Change>
void ChangeHsv(QImage& picture, Change&& change) {
    ChangeHsv(picture, change, [](QRgb pixel, QRgb changed) { return WithAlphaOf(changed, pixel); });
}

#pragma once

#include <functional>

#include "core/filter/color_mix.h"
#include "core/filter/filter.h"

// White where a picture is even, and darker where a pixel is darker than its eight neighbours, the more the
// higher the gain (0 … 100). `row(y, edges)` gets each row of that, on any thread; its alphas mean nothing.
void ForEachEdgeRow(const QImage& picture, int gain,
                    const std::function<void(int y, const QRgb* edges)>& row);

// `level(the grey of the edge, x, y)` for each pixel.
template <class Level>
CMaskBitmap EdgeLevels(const QImage& picture, int gain, Level&& level) {
    CMaskBitmap levels = NewLevels(picture.size());
    ForEachEdgeRow(picture, gain, [&, width = picture.width()](int y, const QRgb* edges) {
        uchar* row = levels.GetRow(y);
        for (int x = 0; x < width; ++x) row[x] = static_cast<uchar>(level(MeanGrey(edges[x]), x, y));
    });
    return levels;
}

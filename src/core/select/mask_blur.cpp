// Softening of masks.

#include <algorithm>

#include "core/effect/majority.h"
#include "core/picture/box_mean.h"
#include "core/select/mask_bitmap.h"

void CMaskBitmap::BoxBlur(int size) {
    m_image = BoxMean(m_image, BoxWindow::Square(size));
}

void CMaskBitmap::BoxBlurInward(int size) {
    // A size of 9 on a mask of 5 × 20 becomes 5.
    size = std::min({size, GetWidth(), GetHeight()});
    m_image = BoxMean(m_image, BoxWindow::Square(size, Edge::Zero));
}

void CMaskBitmap::SmoothMajority(int size, int width, int height) {
    BoxBlur(size);
    CMaskBitmap result;
    // Without memory for the result the mask stays blurred.
    if (!IsValid() || !result.CreateBlank(GetWidth(), GetHeight())) return;
    const RowsOf<const uchar> levels = Levels();
    const int columns = GetWidth();
    ForEachMajority(levels, QSize(width, height), [&](int y, const int* places) {
        uchar* to = result.GetRow(y);
        // A place counts pixels row by row: with 10 columns, place 37 is row 3, column 7.
        for (int x = 0; x < columns; ++x) to[x] = levels[places[x] / columns][places[x] % columns];
    });
    // Only the picture is taken over, because the result's origin was never set.
    m_image = result.m_image;
}

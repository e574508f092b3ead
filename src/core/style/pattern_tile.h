#pragma once

#include <QImage>
#include <vector>

#include "core/picture/picture.h"

// A picture repeated over a box, from the box's bottom left corner. At 100 per cent a tile is as large as
// fits into the box with the picture's proportions; it is never less than a pixel.
class PatternTiles {
  public:
    // `shift` moves the picture inside each tile, in per cent of its width and height.
    PatternTiles(const QImage& picture, const QSize& box, int scale, QPoint shift = {});

    // Counted from the top left corner of the box.
    QRgb At(int x, int y) const { return m_pixels[m_rows[y]][m_columns[x]]; }

  private:
    QImage m_picture;
    ConstRows m_pixels;
    std::vector<int> m_columns;
    std::vector<int> m_rows;
};

#pragma once

#include <QRect>
#include <vector>

#include "core/select/mask_bitmap.h"

// How deep each pixel lies in a selection, by the shortest way to its edge: 0 on the outermost selected
// pixels, -1 on their neighbours outside.
class EdgeDistance {
  public:
    // Knows the selection's box and `margin` pixels around it, one at least.
    EdgeDistance(const CMaskBitmap& selection, int margin);

    const QRect& Box() const { return m_box; }
    // For a pixel of the layer inside the box.
    float At(int x, int y) const { return m_depths[Index(x - m_box.left(), y - m_box.top())]; }
    float Deepest() const { return m_deepest; }

  private:
    size_t Index(int column, int row) const { return size_t(row) * m_box.width() + column; }
    void MeasureColumns(const CMaskBitmap& selection);
    void MeasureRows();

    QRect m_box;
    std::vector<float> m_depths;
    float m_deepest = 0;
};

#pragma once

#include "core/select/smooth_edge.h"
#include "core/style/style_paint.h"

// Whether most of a selection lies on empty places of the picture: it is then a shape of its own, and no
// outline of something that is there.
bool IsMostlyEmpty(const QImage& picture, const CMaskBitmap& selection);

// Where shadows, glows and bevels lay what reaches beyond a selection. It covers a solid background, and lies
// behind whatever can be seen through, so that a soft edge has no seam. What lies behind is kept apart until
// all effects are done: those inside the selection must not colour it.
class Surroundings {
  public:
    // For the pixels inside `box`. The selection must outlive it.
    Surroundings(const QImage& picture, const CMaskBitmap& selection, const QRect& box);

    // Nothing of the surroundings can be seen at this pixel.
    bool IsHidden(QRgb pixel, int x, int y) const {
        return m_selected(x, y) && (qAlpha(pixel) == 255 || m_hollow) && PartInFront(pixel, x, y) == 0;
    }

    // Returns the pixel or what lies behind it, whichever shows more of the colour.
    QRgb& Lay(QRgb& pixel, int x, int y, Blend mode, QRgb color, int weight) const {
        const int part = PartInFront(pixel, x, y);
        pixel = Tint(mode, pixel, color, weight * part / 255);
        LayBehind(pixel, x, y, mode, color, weight);
        return part > 0 ? pixel : Behind(x, y);
    }
    void LayBehind(QRgb pixel, int x, int y, Blend mode, QRgb color, int weight) const {
        if (qAlpha(pixel) < 255 && !IsHidden(pixel, x, y))
            Behind(x, y) = Cover(mode, Behind(x, y), color, weight);
    }

    // Puts what lies behind into the picture.
    void MergeInto(QImage& picture) const;

  private:
    // How much of the pixel itself the surroundings cover, 0 … 255.
    int PartInFront(QRgb pixel, int x, int y) const {
        if (m_selected(x, y)) return qAlpha(pixel) == 255 && !m_hollow ? m_edge.FreeAt(x, y) : 0;
        // The faint half of a soft edge lies outside the selection, and yet belongs to what is selected.
        return std::max(2 * qAlpha(pixel) - 255, 0);
    }
    QRgb& Behind(int x, int y) const { return m_rows[y - m_box.top()][x - m_box.left()]; }

    const SelectedPixels m_selected;
    const SmoothEdge m_edge;
    const bool m_hollow;
    const QRect m_box;
    QImage m_behind;
    const Rows m_rows;
};

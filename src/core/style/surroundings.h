#pragma once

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
        return m_selected(x, y) && (qAlpha(pixel) == 255 || m_hollow);
    }

    // Returns the pixel or what lies behind it, whichever shows more of the colour.
    QRgb& Lay(QRgb& pixel, int x, int y, Blend mode, QRgb color, int weight) const {
        // The faint half of a soft edge lies outside the selection, and yet belongs to what is selected.
        const int solid = m_selected(x, y) ? 0 : std::max(2 * qAlpha(pixel) - 255, 0);
        pixel = Tint(mode, pixel, color, weight * solid / 255);
        LayBehind(pixel, x, y, mode, color, weight);
        return solid > 0 ? pixel : Behind(x, y);
    }
    void LayBehind(QRgb pixel, int x, int y, Blend mode, QRgb color, int weight) const {
        if (qAlpha(pixel) < 255 && !IsHidden(pixel, x, y))
            Behind(x, y) = Cover(mode, Behind(x, y), color, weight);
    }

    // Puts what lies behind into the picture.
    void MergeInto(QImage& picture) const;

  private:
    QRgb& Behind(int x, int y) const { return m_rows[y - m_box.top()][x - m_box.left()]; }

    const SelectedPixels m_selected;
    const bool m_hollow;
    const QRect m_box;
    QImage m_behind;
    const Rows m_rows;
};

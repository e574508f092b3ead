#pragma once

#include <QImage>

#include "core/vector/shape.h"

class QPainter;

// A shape as the window shows it. The pixels are kept until the shape or the zoom changes, or a part of it is
// scrolled in that lay far outside.
class ShapeSprite {
  public:
    // The painter's pixels are those of the canvas at `zoom`; `visible` is what the window shows of them.
    void Draw(QPainter& painter, const CShape& shape, double zoom, const QRect& visible);

    const QImage& Picture() const { return m_picture; }

  private:
    void Render(const CShape& shape, double zoom, const QRect& visible);

    CShape m_shape;
    double m_zoom = 0;
    QRect m_bounds;  // of the whole shape
    QRect m_place;   // of the part that is kept
    QImage m_picture;
};

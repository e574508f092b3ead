#pragma once

#include <QImage>
#include <optional>

#include "core/vector/shape_drag.h"

// The crop frame: a rectangle of eight nodes on the canvas that can be moved, turned, stretched and pulled
// out of shape before a layer is cut down to it.
class CCropShape {
  public:
    void Begin(const QRect& rect);
    void Reset() { *this = {}; }
    bool IsActive() const { return !m_frame.Outline().isEmpty(); }
    const CShape& Frame() const { return m_frame; }

    // With Shift or Ctrl the frame is taken hold of anywhere, else within `reach` of a node or inside.
    void OnLButtonDown(QPointF point, double reach, Qt::KeyboardModifiers keys);
    void OnMouseMove(QPointF point);
    void OnLButtonUp() { m_drag.reset(); }
    void CancelDrag();

    // The box that Apply keeps of a layer that lies there on the canvas, in the layer's pixels; empty when
    // nothing would be left.
    QRect Kept(const QRect& layer) const;
    // The part of a picture inside the frame's box; beside the frame it is transparent black. `place` is
    // where the picture lies on the canvas. Null when there is no such part, or no memory.
    QImage Apply(const QImage& picture, QPoint place) const;

  private:
    CShape m_frame;
    std::optional<ShapeDrag> m_drag;
};

// The corners of a shape's outline as whole pixels of a layer that lies at `place`.
std::vector<QPoint> OutlineInLayer(const CShape& shape, QPoint place);

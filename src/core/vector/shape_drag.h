#pragma once

#include "core/vector/shape.h"

// One drag of a shape or of the crop frame. Every step begins with the shape as it was at the press, so
// nothing wears off, and the next drag begins where this one has left it.
class ShapeDrag {
  public:
    enum Kind { MoveNode, MoveShape, RotateShape, ResizeShape };

    ShapeDrag(const CShape& shape, Kind kind, QPointF press, ShapeNode node = {})
        : m_before(shape), m_kind(kind), m_press(press), m_node(node) {}

    // What a press begins: with Shift a turn, with Ctrl a stretch, else the move of a node or of the shape.
    static ShapeDrag ByKeys(const CShape& shape, QPointF press, Qt::KeyboardModifiers keys,
                            std::optional<ShapeNode> node);

    // Gives the shape the form that it has with the mouse at `point`.
    void Follow(CShape& shape, QPointF point) const;
    const CShape& Before() const { return m_before; }

  private:
    CShape m_before;
    Kind m_kind;
    QPointF m_press;
    ShapeNode m_node;
};

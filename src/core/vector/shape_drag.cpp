/*
 * Turns a press and the present mouse position into a changed shape. Follow works on a copy of the
 * shape as it was at the press and then replaces the whole target, look included, so other edits
 * made during a drag are lost at the next step.
 */
#include "core/vector/shape_drag.h"

#include "core/base/geometry.h"

ShapeDrag ShapeDrag::ByKeys(const CShape& shape, QPointF press, Qt::KeyboardModifiers keys,
                            std::optional<ShapeNode> node) {
    if (keys & Qt::ShiftModifier) return {shape, RotateShape, press};
    if (keys & Qt::ControlModifier) return {shape, ResizeShape, press};
    return node ? ShapeDrag(shape, MoveNode, press, *node) : ShapeDrag(shape, MoveShape, press);
}

void ShapeDrag::Follow(CShape& shape, QPointF point) const {
    CShape changed = m_before;
    switch (m_kind) {
        case MoveNode:
            changed.MoveNode(m_node, point);
            break;
        case MoveShape:
            changed.Move(point - m_press);
            break;
        case RotateShape:
            changed.Rotate(
                std::round(GetAngle(point, changed.Centre()) - GetAngle(m_press, changed.Centre())));
            break;
        case ResizeShape:
            // A refused stretch leaves the target in the last form that was possible.
            if (!changed.Resize(point - m_press)) return;
            break;
    }
    shape = changed;
}

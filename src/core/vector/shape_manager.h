#pragma once

#include <optional>
#include <span>
#include <vector>

#include "core/vector/shape_drag.h"
#include "core/vector/shape_sprite.h"

// Which shapes can be taken hold of by their line. By what lies inside it, all can.
enum class HeldByLine { None, WithoutNodes, All };

// The shapes of a document, from the bottom up, the one that is being worked on, and the drag that changes
// one. None of this makes a history step.
class CShapeManager {
  public:
    int Count() const { return static_cast<int>(m_shapes.size()); }
    const CShape& Shape(int index) const { return m_shapes[index]; }
    std::span<const CShape> Below(int index) const { return {m_shapes.data(), static_cast<size_t>(index)}; }
    int CurrentIndex() const { return m_current; }  // -1 for none
    CShape* Current() { return m_current < 0 ? nullptr : &m_shapes[m_current]; }

    // After both, the topmost shape is the current one.
    void Add(const CShape& shape);
    void Remove(int index);
    void ChooseTopmost() { m_current = Count() - 1; }
    // The topmost shape that paints something close to a point of the window, in which the canvas begins at
    // `origin`. False, and nothing changes, when there is none.
    bool ChoosePaintedAt(QPoint window, double zoom, QPointF origin);
    void MoveAll(QPointF by);

    // The topmost shape at a point or, at this zoom, close to it; else the current one.
    int TargetAt(QPointF point, double zoom) const;

    // Takes hold of the topmost shape that shows a node near the point, else of the one that is there, and
    // makes it current. False, and no shape is current, when there is none.
    bool OnMouseDown(QPointF point, double zoom, Qt::KeyboardModifiers keys,
                     HeldByLine lines = HeldByLine::WithoutNodes);
    // A drag of a certain shape, which does not become current by it.
    void BeginDrag(int index, const ShapeDrag& drag);
    void OnMouseDrag(QPointF point);
    void OnMouseUp() { m_drag.reset(); }
    void CancelDrag();

    // Each shape with its nodes. `window` is the painter's area, in which the canvas begins at `origin`.
    void DrawShapes(QPainter& painter, double zoom, QPointF origin, const QSize& window) const;
    const ShapeSprite& Sprite(int index) const { return m_sprites[index]; }

  private:
    int ShapeAt(QPointF point, double zoom, HeldByLine lines) const;

    std::vector<CShape> m_shapes;
    mutable std::vector<ShapeSprite> m_sprites;  // one for each
    int m_current = -1;
    int m_dragged = -1;
    std::optional<ShapeDrag> m_drag;
};

// A square of twice `half` pixels of the window on each node.
void DrawNodes(QPainter& painter, const CShape& shape, double zoom, QPointF origin, int half);

#include "core/vector/shape_manager.h"

#include <QPainter>

#include "core/picture/picture.h"

constexpr int kCurrentNode = 8, kOtherNode = 5;

void CShapeManager::Add(const CShape& shape) {
    m_shapes.push_back(shape);
    m_sprites.emplace_back();
    ChooseTopmost();
}

void CShapeManager::Remove(int index) {
    m_drag.reset();
    m_shapes.erase(m_shapes.begin() + index);
    m_sprites.erase(m_sprites.begin() + index);
    ChooseTopmost();
}

int CShapeManager::BodyAt(QPointF point) const {
    int index = Count() - 1;
    while (index >= 0 && !m_shapes[index].Contains(point)) --index;
    return index;
}

int CShapeManager::TargetAt(QPointF point) const {
    const int index = BodyAt(point);
    return index >= 0 ? index : m_current;
}

bool CShapeManager::OnMouseDown(QPointF point, double reach, Qt::KeyboardModifiers keys) {
    std::optional<ShapeNode> node;
    for (m_current = Count() - 1; m_current >= 0; --m_current)
        if (Current()->look.showsNodes && (node = Current()->HitTestNodes(point, reach))) break;
    if (!node) m_current = BodyAt(point);
    if (m_current >= 0) BeginDrag(m_current, ShapeDrag::ByKeys(*Current(), point, keys, node));
    return m_current >= 0;
}

void CShapeManager::BeginDrag(int index, const ShapeDrag& drag) {
    m_dragged = index;
    m_drag = drag;
}

void CShapeManager::OnMouseDrag(QPointF point) {
    if (m_drag) m_drag->Follow(m_shapes[m_dragged], point);
}

void CShapeManager::CancelDrag() {
    if (m_drag) m_shapes[m_dragged] = m_drag->Before();
    m_drag.reset();
}

void CShapeManager::DrawShapes(QPainter& painter, double zoom, QPointF origin, const QSize& window) const {
    const double ratio = painter.device()->devicePixelRatioF();
    const QPoint corner = (origin * ratio).toPoint();
    for (int i = 0; i < Count(); ++i) {
        painter.save();
        painter.scale(1 / ratio, 1 / ratio);
        painter.translate(corner);
        m_sprites[i].Draw(painter, m_shapes[i], zoom * ratio, QRect(-corner, window * ratio));
        painter.restore();
        if (m_shapes[i].look.showsNodes)
            DrawNodes(painter, m_shapes[i], zoom, origin, i == m_current ? kCurrentNode : kOtherNode);
    }
}

void DrawNodes(QPainter& painter, const CShape& shape, double zoom, QPointF origin, int half) {
    // The rim keeps a node in sight on a ground of its own colour.
    const QColor rim = GreyLevel(shape.look.nodeColor) < 96 ? Qt::white : Qt::black;
    for (const QPointF& node : shape.Nodes()) {
        const QRect square((origin + node * zoom).toPoint() - QPoint(half, half), QSize(2 * half, 2 * half));
        painter.fillRect(square, rim);
        painter.fillRect(square.adjusted(1, 1, -1, -1), QColor(shape.look.nodeColor));
    }
}

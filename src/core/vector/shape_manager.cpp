/*
 * Keeps the shapes in painting order and finds, drags and draws them. A sprite stands beside each
 * shape at the same index, so both lists must grow and shrink together. A press picks the current
 * shape and starts a drag; moves change the dragged shape until release or cancel. Searches run
 * from the last shape down, since later ones are painted on top, while drawing runs upwards.
 */
#include "core/vector/shape_manager.h"

#include <QPainter>

#include "core/picture/picture.h"
#include "core/vector/shape_renderer.h"

// Pixels of the window.
constexpr int kCurrentNode = 8, kOtherNode = 5;
constexpr double kNodeReach = 12;
constexpr double kLineSquare = 8;
constexpr int kPaintReach = 3;

// `point` counts pixels of the window from the canvas's corner.
static bool PaintsNear(const CShape& shape, QPoint point, double zoom) {
    constexpr QPoint reach(kPaintReach, kPaintReach);
    const ShapeRenderer renderer(shape, zoom);
    bool paints = false;
    const auto look = [&](QPoint, const QImage& tile) {
        for (int i = 0; i < tile.width() * tile.height() && !paints; ++i)
            paints = qAlpha(tile.pixel(i % tile.width(), i / tile.width())) > 0;
    };
    if (shape.look.opacity > 0)
        renderer.ForEachTile(renderer.Bounds() & QRect(point - reach, point + reach), look);
    return paints;
}

void CShapeManager::Add(const CShape& shape) {
    m_shapes.push_back(shape);
    m_sprites.emplace_back();
    ChooseTopmost();
}

void CShapeManager::Remove(int index) {
    // The indices behind the removed shape shift, so a running drag could go on with the wrong one
    // or past the end.
    m_drag.reset();
    m_shapes.erase(m_shapes.begin() + index);
    m_sprites.erase(m_sprites.begin() + index);
    ChooseTopmost();
}

// Only where there is no shape does a line close by count: else a click just inside one of two that touch
// would find its neighbour.
int CShapeManager::ShapeAt(QPointF point, double zoom, HeldByLine lines) const {
    const auto isHit = [=](const CShape& shape, double square) {
        // What a thin stroke encloses lies under its line.
        if (lines == HeldByLine::None) return shape.Contains(point) && !shape.HasLineAt(point);
        const bool byLine = lines == HeldByLine::All || !shape.look.showsNodes;
        return shape.Contains(point) || (byLine && shape.HasLineAt(point, square));
    };
    // The first round accepts the inside and, for outlined shapes, the line as thick as it is
    // painted. The second adds a margin that is constant on the screen: 8 window pixels are 4
    // canvas pixels at zoom 2.
    for (const double square : {0.0, kLineSquare / zoom})
        for (int i = Count() - 1; i >= 0; --i)
            if (isHit(m_shapes[i], square)) return i;
    return -1;
}

int CShapeManager::TargetAt(QPointF point, double zoom) const {
    const int index = ShapeAt(point, zoom, HeldByLine::All);
    return index >= 0 ? index : m_current;
}

bool CShapeManager::ChoosePaintedAt(QPoint window, double zoom, QPointF origin) {
    for (int i = Count() - 1; i >= 0; --i) {
        if (!PaintsNear(m_shapes[i], window - origin.toPoint(), zoom)) continue;
        m_current = i;
        return true;
    }
    return false;
}

void CShapeManager::MoveAll(QPointF by) {
    for (CShape& shape : m_shapes) shape.Move(by);
}

bool CShapeManager::OnMouseDown(QPointF point, double zoom, Qt::KeyboardModifiers keys, HeldByLine lines) {
    std::optional<ShapeNode> node;
    // The member itself is the counter, because Current() reads it, and ends at -1 when no node is
    // near. Nodes of any shape come before insides, so a node of a lower shape can be taken
    // through a higher one.
    for (m_current = Count() - 1; m_current >= 0; --m_current)
        if (Current()->look.showsNodes && (node = Current()->HitTestNodes(point, kNodeReach / zoom))) break;
    if (!node) m_current = ShapeAt(point, zoom, lines);
    if (m_current >= 0) BeginDrag(m_current, ShapeDrag::ByKeys(*Current(), point, keys, node));
    return m_current >= 0;
}

// The index is kept apart from the current one, so choosing another shape does not redirect a
// running drag. It must belong to an existing shape.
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
    // Sprites are drawn in device pixels from a whole one, so that they are not resampled. At a
    // ratio of 2, origin 10 gives corner 20, and a window 300 wide becomes the stretch from -20
    // with a width of 600, counted from the canvas's corner.
    const QPoint corner = (origin * ratio).toPoint();
    for (int i = 0; i < Count(); ++i) {
        painter.save();
        painter.scale(1 / ratio, 1 / ratio);
        painter.translate(corner);
        m_sprites[i].Draw(painter, m_shapes[i], zoom * ratio, QRect(-corner, window * ratio));
        // Nodes are measured in window pixels and need the painter's former scale back.
        painter.restore();
        if (m_shapes[i].look.showsNodes)
            DrawNodes(painter, m_shapes[i], zoom, origin, i == m_current ? kCurrentNode : kOtherNode);
    }
}

void DrawNodes(QPainter& painter, const CShape& shape, double zoom, QPointF origin, int half) {
    // The rim keeps a node in sight on a ground of its own colour.
    const QColor rim = GreyLevel(shape.look.nodeColor) < 96 ? Qt::white : Qt::black;
    for (const QPointF& node : shape.Nodes()) {
        // The node's place is scaled but its size is not, so it looks equally large at every zoom.
        // A half of 8 gives a square of 16 with 14 inside the rim.
        const QRect square((origin + node * zoom).toPoint() - QPoint(half, half), QSize(2 * half, 2 * half));
        painter.fillRect(square, rim);
        painter.fillRect(square.adjusted(1, 1, -1, -1), QColor(shape.look.nodeColor));
    }
}

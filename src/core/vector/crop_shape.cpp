/*
 * Holds a frame that mouse drags reshape, and cuts pictures down to it. A press makes a ShapeDrag
 * from the frame, moves feed it, and release or cancel drops it. Kept and Apply build their mask
 * from the same rounded outline, so the box foretold matches the one cut.
 */
#include "core/vector/crop_shape.h"

#include <QtMath>

#include "core/picture/picture.h"
#include "core/select/shapes.h"

void CCropShape::Begin(const QRect& rect) {
    Reset();
    m_frame.BuildRectangle(rect);
}

void CCropShape::OnLButtonDown(QPointF point, double reach, Qt::KeyboardModifiers keys) {
    const auto node = m_frame.HitTestNodes(point, reach);
    if (node || keys & (Qt::ShiftModifier | Qt::ControlModifier) || m_frame.Contains(point))
        m_drag = ShapeDrag::ByKeys(m_frame, point, keys, node);
}

void CCropShape::OnMouseMove(QPointF point) {
    if (m_drag) m_drag->Follow(m_frame, point);
}

void CCropShape::CancelDrag() {
    if (m_drag) m_frame = m_drag->Before();
    m_drag.reset();
}

QRect CCropShape::Kept(const QRect& layer) const {
    CMaskBitmap inside = PolygonMask(OutlineInLayer(m_frame, layer.topLeft()), QRect({}, layer.size()));
    // Taken before Trim, because Apply cuts to the untrimmed box.
    const QRect box = inside.GetRect();
    inside.Trim();
    return inside.IsValid() ? box : QRect();
}

QImage CCropShape::Apply(const QImage& picture, QPoint place) const {
    const CMaskBitmap inside = PolygonMask(OutlineInLayer(m_frame, place), picture.rect());
    QImage cut = inside.IsValid() ? CopyRect(picture, inside.GetRect()) : QImage();
    if (cut.isNull()) return {};
    const Rows rows = WriteRows(cut);
    ForEachRow(rows.Height(), [&](int y) {
        const uchar* kept = inside.GetRow(y);
        QRgb* row = rows[y];
        for (int x = 0, width = rows.Width(); x < width; ++x) row[x] = kept[x] ? row[x] : 0;
    });
    return cut;
}

// Halves go up on both sides of zero: 2.5 becomes 3, -2.5 becomes -2.
std::vector<QPoint> OutlineInLayer(const CShape& shape, QPoint place) {
    std::vector<QPoint> corners;
    for (const QPointF& point : shape.Outline())
        corners.push_back(QPoint(qFloor(point.x() + 0.5), qFloor(point.y() + 0.5)) - place);
    return corners;
}

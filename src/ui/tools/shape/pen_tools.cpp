/*
 * Builds vector paths in m_shape, either node by node or from one freehand stroke. The pen keeps
 * its shape between clicks, and so stays busy until the path is ended or cancelled; the free pen
 * collects the points of a drag and rebuilds its curve at each move. Both hand a long enough path
 * to AddShape and otherwise tell the user that it is too short.
 */
#include "ui/tools/shape/pen_tools.h"

#include <QKeyEvent>

#include "core/base/geometry.h"
#include "ui/canvas/rubber_line.h"
#include "ui/canvas/view.h"

using namespace Qt::Literals::StringLiterals;

const QString kHowToEnd = u"双击结束，Esc 放弃"_s;
constexpr double kStill = 4;  // pixels of the window: nobody holds the mouse quite still
constexpr size_t kLeastNodes = 3;
constexpr int kLeastFreePoints = 4;

bool ToolPen::IsOnLastNode(QPoint point) const {
    const QPolygonF nodes = m_shape->Nodes();
    // Measured in the window: 3 canvas pixels away is still on the node at zoom 1, but at zoom 2
    // it makes 6 and is not.
    return !nodes.isEmpty() && PointDistanceExact(nodes.last(), point) * View().GetZoom() <= kStill;
}

// The second press of a double click is no node of its own.
void ToolPen::Begin(QPoint point) {
    if (!IsOnLastNode(point)) m_shape->AddNode(point);
}

void ToolPen::Follow(QPoint point) {
    const std::vector<CShapeSegment>& path = m_shape->Segments();
    // The first node has no way leading to it that could bend. Once the way is a curve it follows
    // the mouse even close to the node, so a bend can be made small again.
    if (path.size() > 1 && (path.back().type == CShapeSegment::Curve || !IsOnLastNode(point)))
        m_shape->MakeSmoothNode(point);
}

void ToolPen::DoubleClick(const CanvasEvent&) {
    if (!EndPath()) View().CancelTool();
}

bool ToolPen::Key(QKeyEvent& event) {
    if (!m_shape || event.key() != Qt::Key_Backspace) return false;
    if (!View().IsPressed()) TakeBackPoint();  // a drag is bending the way to the last node
    return true;
}

void ToolPen::TakeBackPoint() {
    if (m_shape->Segments().size() < 2) return Cancel();
    m_shape->RemoveLastNode();
    Repaint();
}

bool ToolPen::EndPath() {
    // With no path there is nothing to end, which counts as success; false means that a path is
    // still too short and remains.
    if (!m_shape) return true;
    const bool isLongEnough = m_shape->Segments().size() >= kLeastNodes;
    if (isLongEnough)
        AddShape();
    else
        View().Host().Tell(u"钢笔控制点不能少于3"_s);
    return isLongEnough;
}

QString ToolPen::UnfinishedLine() const {
    return m_shape && m_shape->Segments().size() >= kLeastNodes ? kHowToEnd : QString();
}

void ToolPen::Paint(QPainter& painter, const ViewMap& map) {
    if (!m_shape) return;
    ShapeTool::Paint(painter, map);
    for (const CShapeSegment& segment : m_shape->Segments())
        DrawHandle(painter, map.ToView(segment.points.last()));
}

QString ToolPen::Hint() const {
    return m_shape ? kHowToEnd : QString();
}

void ToolFreePen::Begin(QPoint point) {
    m_blank = *m_shape;
    m_blank.look.showsNodes = false;
    m_way = {QPointF(point)};
}

void ToolFreePen::Follow(QPoint point) {
    m_way << point;
    // Each move starts again from the blank shape, so the curve is built from the whole way and
    // not on top of the last one.
    m_shape = m_blank;
    m_shape->BuildCurve(m_way);
}

void ToolFreePen::End(QPoint) {
    if (m_way.size() >= kLeastFreePoints) return AddShape();
    m_shape.reset();
    View().Host().Tell(u"自由钢笔移动点必须大于4"_s);
}

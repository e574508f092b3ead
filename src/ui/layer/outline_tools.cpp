/*
 * Collects the corners of an outline in m_line, paints them as a closed rubber line and hands them
 * to a handler. The tools differ in how presses and moves fill m_line; ending and giving up are
 * shared. Finish goes through Cancel, so the tool is empty again before the handler runs.
 */
#include "ui/layer/outline_tools.h"

#include "core/base/geometry.h"
#include "core/layer/gradient_layer.h"
#include "ui/canvas/rubber_line.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

RegionTool::RegionTool(CVEMOView& view, OutlineHandler handler, const QString& hint)
    : CanvasTool(view), m_handler(handler), m_hint(hint) {
    Repaint();
}

void RegionTool::Cancel() {
    m_line.clear();
    Repaint();
    // This comes last, as a lent tool may not outlive being given back.
    if (!m_hint.isEmpty()) View().GiveToolBack();
}

void RegionTool::Paint(QPainter& painter, const ViewMap& map) {
    QPolygonF corners;
    // Half a pixel is added so that the line runs through pixel centres: (3, 4) is drawn at (3.5,
    // 4.5).
    for (const QPoint point : m_line) corners << map.ToView(point + QPointF(0.5, 0.5));
    QPainterPath path;
    path.addPolygon(corners);
    path.closeSubpath();
    DrawRubberLine(painter, path);
    if (corners.size() == 1) DrawHandle(painter, corners.first(), false, 2.5);
}

void RegionTool::Extend(const CanvasEvent& event) {
    // Only a repeat of the last point is dropped; an outline may come back to an earlier one.
    if (m_line.empty() || m_line.back() != event.canvas) m_line.push_back(event.canvas);
    Repaint();
}

void RegionTool::Finish() {
    // A lent tool may be gone before the handler's dialog is.
    const CommandContext context{FrameOf(View()), &Document(), &View()};
    const OutlineHandler handler = m_handler;
    const std::vector<QPoint> outline = m_line;
    Cancel();
    handler(context, outline);
}

FreePolygonTool::FreePolygonTool(CVEMOView& view, OutlineHandler handler)
    : RegionTool(view, handler, u"单击或拖动画出渐变的范围，右键完成，Esc 取消"_s) {}

EquilateralTool::EquilateralTool(CVEMOView& view, OutlineHandler handler, int sides)
    : RegionTool(view, handler, u"从中心向外拖出多边形，Esc 取消"_s), m_sides(sides) {}

void EquilateralTool::Press(const CanvasEvent& event) {
    m_centre = event.canvas;
    Move(event);
}

void EquilateralTool::Move(const CanvasEvent& event) {
    const QPolygon corners =
        RegularPolygon(event.canvas - m_centre, m_sides).toPolygon().translated(m_centre);
    // Each move replaces the whole outline, since the polygon is built anew from the centre and
    // the pointer.
    m_line.assign(corners.begin(), corners.end());
    Repaint();
}

void EquilateralTool::Release(const CanvasEvent& event) {
    Move(event);
    Finish();
}

/*
 * Collects an outline from the mouse and turns it into a polygon selection. The drawn tool gathers
 * points from press to release, then clears the line and passes the points to Finish. Close moves
 * corners from the canvas to the layer before selecting.
 */
#include "ui/tools/outline_tool.h"

#include "ui/shell/main_frame.h"
#include "ui/shell/view.h"
#include "ui/tools/constrain.h"

OutlineTool::OutlineTool(CVEMOView& view, ToolId tool) : SelectionTool(view, tool) {
    connect(&Document(), &CVEMODoc::CurrentLayerChanged, this, &OutlineTool::Cancel);
}

void OutlineTool::Cancel() {
    if (m_line.empty()) return;
    m_line.clear();
    Repaint();
}

void OutlineTool::Paint(QPainter& painter, const ViewMap& map) {
    PaintLine(painter, map, m_line);
}

void OutlineTool::Close(std::vector<QPoint> corners) {
    const QPoint layer = Document().CurrentRect().topLeft();
    for (QPoint& corner : corners) corner -= layer;
    const Status status = Selection().SelectPolygon(corners, Mode(), Bounds());
    if (status)
        ShowSelection(Mode() == Combine::New);
    else
        View().Frame().Tell(status.Reason());
}

void DrawnOutlineTool::Press(const CanvasEvent& event) {
    m_line = {Held(event.canvas)};
    m_pressed = event.view;
    m_isClick = true;
    m_straightFrom.reset();
}

void DrawnOutlineTool::Move(const CanvasEvent& event) {
    if (m_line.empty()) return;
    m_isClick = m_isClick && IsClick(event.view - m_pressed);
    QPoint point = event.canvas;
    if (event.modifiers & Qt::ShiftModifier) {
        if (!m_straightFrom) m_straightFrom = m_line.size();
        // If Shift goes down at 7 points, each move cuts back to 7 and adds an eighth, so one
        // straight piece follows the mouse.
        m_line.resize(*m_straightFrom);
        point = ToStraightLine(m_line.back(), point);
    } else {
        m_straightFrom.reset();
    }
    m_line.push_back(Held(point));
    Repaint();
}

void DrawnOutlineTool::Release(const CanvasEvent& event) {
    if (m_line.empty()) return;
    Move(event);
    // Copied before Cancel empties the line. Move has just added a point, so at least one remains
    // without the first.
    const std::vector<QPoint> way(m_line.begin() + 1, m_line.end());
    Cancel();
    Finish(way, m_isClick);
}

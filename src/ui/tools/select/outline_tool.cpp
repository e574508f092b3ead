/*
 * Collects a line in canvas pixels and turns it into a polygon selection. The drawn variant adds
 * points with each move, and its release empties the line before handing the way to Finish, where
 * a subclass decides whether to call Close.
 */
#include "ui/tools/select/outline_tool.h"

#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/constrain.h"

OutlineTool::OutlineTool(CVEMOView& view, ToolId tool) : SelectionTool(view, tool) {
    connect(&Document(), &CVEMODoc::CurrentLayerChanged, this, &OutlineTool::Cancel);
}

void OutlineTool::Cancel() {
    SelectionTool::Cancel();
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
    // The polygon is tried on a copy, so a failure leaves the selection as it was and only tells
    // the reason.
    CObjSelect selection = Selection();
    const Status status = selection.SelectPolygon(corners, Mode(), Bounds());
    if (!status) return FrameOf(View()).Tell(status.Reason());
    KeepReplaced(Mode());
    Selection() = selection;
    ShowSelection(Mode() == Combine::New);
}

void DrawnOutlineTool::Begin(const CanvasEvent& event) {
    m_line = {Held(event.canvas)};
    m_straightFrom.reset();
}

void DrawnOutlineTool::Follow(const CanvasEvent& event) {
    if (m_line.empty()) return;
    if (event.modifiers & Qt::ShiftModifier) {
        if (!m_straightFrom) m_straightFrom = m_line.size();
        // Each move drops the previous straight run: if Shift went down at 4 points, the line is
        // cut back to 4 before the new run is added.
        m_line.resize(*m_straightFrom);
        // Drawn point by point, like any other way of the mouse.
        const QPoint from = m_line.back(), way = ToStraightLine(from, event.canvas) - from;
        // For a way of (6, -3) there are 6 steps, and step 2 lies at (2, -1). A way of zero skips
        // the loop, so nothing is divided by zero.
        const qint64 steps = std::max(std::abs(way.x()), std::abs(way.y()));  // far out, its square is large
        const auto part = [steps](qint64 whole, int i) { return static_cast<int>(whole * i / steps); };
        for (int i = 1; i < steps; ++i)
            m_line.push_back(Held(from + QPoint(part(way.x(), i), part(way.y(), i))));
        m_line.push_back(Held(from + way));
    } else {
        m_straightFrom.reset();
        m_line.push_back(Held(event.canvas));
    }
    Repaint();
}

void DrawnOutlineTool::End(const CanvasEvent& event) {
    if (m_line.empty()) return;
    Follow(event);
    // The point of the press is left out; Follow has just added at least one more, so the way is
    // not empty.
    const std::vector<QPoint> way(m_line.begin() + 1, m_line.end());
    Cancel();
    Finish(way, m_isClick);
}

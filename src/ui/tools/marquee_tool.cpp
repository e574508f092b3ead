/*
 * Turns a drag over the canvas into a selection on the current layer, or into clearing it. Press
 * stores the start twice, in canvas and in window pixels: the canvas points give the rectangle,
 * the window points tell a click from a drag. Paint and Release both take the rectangle from
 * Dragged(), so the rubber line shows what will be selected. The subclasses supply only the
 * outline and the way the rectangle joins the selection.
 */
#include "ui/tools/marquee_tool.h"

#include <cstdlib>

#include "ui/tools/selection_options.h"
#include "ui/shell/view.h"
#include "ui/tools/rubber_line.h"

void MarqueeTool::Press(const CanvasEvent& event) {
    m_start = m_end = event.canvas;
    m_viewStart = m_viewEnd = event.view;
    m_dragging = true;
}

void MarqueeTool::Move(const CanvasEvent& event) {
    if (!m_dragging) return;
    m_end = event.canvas;
    m_viewEnd = event.view;
    m_square = event.modifiers & Qt::ShiftModifier;
    Repaint();
}

// The pixels from the one that was pressed up to, without, the one that was reached.
QRect MarqueeTool::Dragged() const {
    QPoint way = m_end - m_start;
    if (m_square) {
        // The longer side wins and each axis keeps its direction: a way of (-6, 3) becomes (-6,
        // 6), and from (10, 10) that gives a 6 by 6 rectangle at (4, 10).
        const int side = std::max(std::abs(way.x()), std::abs(way.y()));
        way = QPoint(way.x() < 0 ? -side : side, way.y() < 0 ? -side : side);
    }
    return QRect(std::min(m_start.x(), m_start.x() + way.x()), std::min(m_start.y(), m_start.y() + way.y()),
                 std::abs(way.x()), std::abs(way.y()));
}

void MarqueeTool::Release(const CanvasEvent& event) {
    if (!m_dragging) return;
    // Takes in the last position and the state of Shift; it must come before m_dragging is reset,
    // or Move would return at once.
    Move(event);
    m_dragging = false;
    CObjSelect& selection = Layer().selection;
    const QPoint way = m_viewEnd - m_viewStart;
    const bool isClick = std::abs(way.x()) <= 4 && std::abs(way.y()) <= 4;
    // A slip of up to 4 window pixels clears an existing selection; with none there, it still
    // counts as a small drag. A rectangle without area changes nothing.
    if (way.isNull() || (isClick && selection.IsValid()))
        selection.Clear();
    else if (const QRect rect = Dragged(); !rect.isEmpty())
        Select(rect.translated(-Document().CurrentRect().topLeft()));
    Document().TellSelectionChanged();
    Repaint();
}

void MarqueeTool::RightPress(const CanvasEvent&) {
    Layer().selection.Clear();
    Document().TellSelectionChanged();
}

void MarqueeTool::Cancel() {
    m_dragging = false;
    Repaint();
}

void MarqueeTool::Paint(QPainter& painter, const ViewMap& map) {
    if (m_dragging) PaintShape(painter, map.ToView(QRectF(Dragged())));
}

void ToolRectMarquee::Select(const QRect& rect) {
    ToolOptions& o = Settings().options;
    CObjSelect& selection = Layer().selection;
    const auto mode = static_cast<Combine>(o.m_nRectMarqueeMode);
    selection.SelectRect(rect, mode, SelectionBounds(Layer().picture.size()));
    // Softening is handed the whole selection, so in the other modes it would take in the parts
    // that were there before.
    if (mode == Combine::New) SoftenSelection(selection, o.m_nRectMarqueeFeather, o.m_bRectMarqueeAntiAlias);
    o.m_nRectMarqueeWidth = selection.GetWidth();
    o.m_nRectMarqueeHeight = selection.GetHeight();
}

void ToolRectMarquee::PaintShape(QPainter& painter, const QRectF& rect) { DrawRubberRect(painter, rect); }

void ToolEllipseMarquee::Select(const QRect& rect) {
    ToolOptions& o = Settings().options;
    CObjSelect& selection = Layer().selection;
    const auto mode = static_cast<Combine>(o.m_nEllipseMarqueeMode);
    selection.SelectEllipse(rect, mode, SelectionBounds(Layer().picture.size()));
    if (mode == Combine::New) SoftenSelection(selection, o.m_nEllipseMarqueeFeather, o.m_bEllipseMarqueeAntiAlias);
    o.m_nEllipseMarqueeWidth = selection.GetWidth();
    o.m_nEllipseMarqueeHeight = selection.GetHeight();
}

void ToolEllipseMarquee::PaintShape(QPainter& painter, const QRectF& rect) {
    QPainterPath path;
    path.addEllipse(rect);
    DrawRubberLine(painter, path);
}

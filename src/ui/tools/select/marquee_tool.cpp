/*
 * Drags a rectangle in canvas pixels and hands it, moved into the layer's pixels, to the subclass,
 * which selects and draws its own shape. One flag spans press to release; moves, releases and
 * painting do nothing without it.
 */
#include "ui/tools/select/marquee_tool.h"

#include "ui/canvas/rubber_line.h"
#include "ui/select/select_commands.h"
#include "ui/tools/constrain.h"

void MarqueeTool::Begin(const CanvasEvent& event) {
    m_start = m_end = event.canvas;
    m_dragging = true;
}

void MarqueeTool::Follow(const CanvasEvent& event) {
    if (!m_dragging) return;
    m_end = event.modifiers & Qt::ShiftModifier ? ToSquare(m_start, event.canvas) : event.canvas;
    Repaint();
}

void MarqueeTool::End(const CanvasEvent& event) {
    if (!m_dragging) return;
    // Takes in the last position and Shift state; the flag must still be set, or Follow would
    // return at once.
    Follow(event);
    m_dragging = false;
    const QPoint way = event.view - m_pressed;
    // Where nothing is selected yet, even a very small rectangle is meant.
    if (way.isNull() || (IsClick(way) && Selection().IsValid())) {
        // A release exactly at the press always comes here; a slight move does so only if there is
        // a selection to remove.
        RemoveSelection(Document());
    } else {
        KeepReplaced(Mode());
        // With the layer at (10, 20), a canvas rectangle at (15, 25) starts at (5, 5) in the
        // layer.
        Select(DraggedRect(m_start, m_end).translated(-Document().CurrentRect().topLeft()));
        ShowSelection(Mode() == Combine::New);
    }
    Repaint();
}

void MarqueeTool::Cancel() {
    SelectionTool::Cancel();
    m_dragging = false;
    Repaint();
}

void MarqueeTool::Paint(QPainter& painter, const ViewMap& map) {
    if (m_dragging) PaintShape(painter, map.ToView(QRectF(DraggedRect(m_start, m_end))));
}

void ToolRectMarquee::Select(const QRect& rect) {
    Selection().SelectRect(rect, Mode(), Bounds());
}

void ToolRectMarquee::PaintShape(QPainter& painter, const QRectF& rect) {
    DrawRubberRect(painter, rect);
}

void ToolEllipseMarquee::Select(const QRect& rect) {
    Selection().SelectEllipse(rect, Mode(), Bounds());
}

void ToolEllipseMarquee::PaintShape(QPainter& painter, const QRectF& rect) {
    QPainterPath path;
    path.addEllipse(rect);
    DrawRubberLine(painter, path);
}

/*
 * Turns mouse drags into vector shapes. A press either takes hold of an existing shape through the
 * shape manager or starts m_shape, which Begin, Follow and End of the derived tool then fill.
 * SpannedShapeTool rebuilds its shape from the start point on each move, and AddShape hands the
 * result to the document and empties m_shape.
 */
#include "ui/tools/shape/shape_tool.h"

#include "core/tools/tool_options.h"
#include "ui/canvas/rubber_line.h"
#include "ui/canvas/view.h"
#include "ui/tools/constrain.h"
#include "ui/vector/new_shape.h"

constexpr double kCornerRadius = 30;  // pixels of the window

bool GrabShape(CVEMOView& view, const CanvasEvent& event, HeldByLine lines) {
    CVEMODoc& document = *view.GetDocument();
    const bool held = document.Shapes().OnMouseDown(event.canvas, view.GetZoom(), event.modifiers, lines);
    document.TellOverlaysChanged();
    return held;
}

void ShapeTool::Press(const CanvasEvent& event) {
    // A shape still being drawn gets the press at once; without this test, a press over an
    // existing shape would grab that one in the middle of the drawing.
    if (!m_shape) {
        if (GrabShape(View(), event, Lines())) return;
        m_shape.emplace();
        m_shape->look = NextShapeLook(Options());
        // Canvas pixels for one window pixel: 0.5 at zoom 2.
        m_shape->scale = 1 / View().GetZoom();
    }
    Begin(event.canvas);
    Repaint();
}

void ShapeTool::Move(const CanvasEvent& event) {
    if (m_shape) Follow(event.canvas);
    Document().Shapes().OnMouseDrag(event.canvas);
    Document().TellOverlaysChanged();
}

void ShapeTool::Release(const CanvasEvent& event) {
    Document().Shapes().OnMouseUp();
    if (m_shape) End(event.canvas);
    Repaint();
}

void ShapeTool::Cancel() {
    m_shape.reset();
    Document().Shapes().CancelDrag();
    Repaint();
}

void ShapeTool::Paint(QPainter& painter, const ViewMap& map) {
    if (!m_shape || m_shape->Outline().isEmpty()) return;
    QPolygonF outline;
    for (const QPointF& point : m_shape->Outline()) outline << map.ToView(point);
    QPainterPath path;
    path.addPolygon(outline);
    // Two points stay an open line, as closing them would just run back over it.
    if (outline.size() > 2 && !IsBusy()) path.closeSubpath();
    DrawFrameLines(painter, path);
}

void ShapeTool::AddShape() {
    Document().Shapes().Add(*m_shape);
    m_shape.reset();
    Document().TellOverlaysChanged();
}

void SpannedShapeTool::Begin(QPoint point) {
    m_blank = *m_shape;
    m_from = point;
}

void SpannedShapeTool::Follow(QPoint point) {
    // Going back to the blank shape drops the path of the previous step; otherwise the paths of
    // the whole drag could pile up.
    m_shape = m_blank;
    if (point != m_from) Build(*m_shape, m_from, point);
}

void SpannedShapeTool::End(QPoint point) {
    Follow(point);
    if (!m_shape->Outline().isEmpty()) AddShape();
    // AddShape has already emptied m_shape; this is for a drag that built no outline, so that the
    // next press starts afresh.
    m_shape.reset();
}

void ToolRectShape::Build(CShape& shape, QPoint from, QPoint to) const {
    if (const QRect rect = DraggedRect(from, to); !rect.isEmpty()) shape.BuildRectangle(rect);
}

void ToolRoundRectShape::Build(CShape& shape, QPoint from, QPoint to) const {
    if (const QRect rect = DraggedRect(from, to); !rect.isEmpty())
        shape.BuildRoundedRect(rect, kCornerRadius * shape.scale);
}

void ToolEllipseShape::Build(CShape& shape, QPoint from, QPoint to) const {
    if (const QRect rect = DraggedRect(from, to); !rect.isEmpty()) shape.BuildEllipse(rect);
}

void ToolPolygonShape::Build(CShape& shape, QPoint from, QPoint to) const {
    shape.BuildPolygon(from, to, Options().m_nPolygonSides);
}

void ToolLineShape::Build(CShape& shape, QPoint from, QPoint to) const {
    shape.look.outlineWidth = Options().m_nLineWidth;
    shape.BuildLine(from, to);
}

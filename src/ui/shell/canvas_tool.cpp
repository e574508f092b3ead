/*
 * Gives tools a short way from their view to the document, layer and settings, looked up afresh at
 * each call.
 */
#include "ui/shell/canvas_tool.h"

#include <cmath>

#include "ui/shell/main_frame.h"
#include "ui/shell/view.h"

QPoint ViewMap::PixelAt(const QPointF& view) const {
    const QPointF canvas = ToCanvas(view);
    // Rounds down, also below zero: -0.5 belongs to pixel -1, where a bare cast would give 0.
    return QPoint(static_cast<int>(std::floor(canvas.x())), static_cast<int>(std::floor(canvas.y())));
}

CanvasTool::CanvasTool(CVEMOView& view) : m_view(view) {}

CVEMODoc& CanvasTool::Document() const {
    return *m_view.GetDocument();
}

CLayerImage& CanvasTool::Layer() const {
    return Document().CurrentLayer();
}

ToolSettings& CanvasTool::Settings() const {
    return m_view.Frame().Tools();
}

void CanvasTool::Repaint() {
    m_view.viewport()->update();
}

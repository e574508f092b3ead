/*
 * Finds the canvas pixel under a point of the view, and gives tools short ways to document, layer
 * and options, looked up through the view at each call.
 */
#include "ui/canvas/canvas_tool.h"

#include <cmath>

#include "core/document/compositor.h"
#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"

QPoint ViewMap::PixelAt(const QPointF& view) const {
    const QPointF canvas = ToCanvas(view) + QPointF(kPastTheEdge, kPastTheEdge);
    // Floor, not a bare cast: -0.5 belongs to pixel -1, but a cast would make it 0.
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
    return m_view.Host().Tools();
}

const ToolOptions& CanvasTool::Options() const {
    return Settings().options;
}

void CanvasTool::Repaint() {
    m_view.viewport()->update();
}

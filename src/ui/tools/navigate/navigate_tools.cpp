#include "ui/tools/navigate/navigate_tools.h"

#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"
#include "ui/tools/navigate/annotation_tool.h"
#include "ui/tools/navigate/move_tool.h"
#include "ui/tools/navigate/navigation_tools.h"
#include "ui/tools/navigate/sample_tools.h"
#include "ui/tools/tool_table.h"

namespace {

// The frame of the current layer is switched on the move bar, and seen with every tool.
void PaintBounds(QPainter& painter, const CVEMOView& view) {
    const ToolSettings& tools = view.Host().Tools();
    if (!tools.options.m_bMoveShowBounds) return;
    QRectF bounds = view.Map().ToView(QRectF(view.GetDocument()->CurrentRect()));
    // Reduced, the layer shows in each pixel that it touches; enlarged, where it covers the middle, or just
    // half. The frame lies outside, or it would hide the border of a selection.
    if (view.GetZoom() > 1) bounds.adjust(0, 0, -0.49, -0.49);
    bounds = bounds.toAlignedRect();
    painter.setPen(QPen(QColor(0, 0, 0, 90), 1));
    painter.setBrush(Qt::NoBrush);
    painter.drawRect(bounds.adjusted(-1.5, -1.5, 1.5, 1.5));
    painter.setPen(QPen(Qt::white, 1));
    painter.drawRect(bounds.adjusted(-0.5, -0.5, 0.5, 0.5));
}

}  // namespace

void AddNavigateTools(CMainFrame&) {
    AddTool<ToolMove>(kToolMove);
    AddTool<ToolHand>(kToolHand);
    AddTool<ToolZoomIn>(kToolZoomIn);
    AddTool<ToolZoomOut>(kToolZoomOut);
    AddTool<ToolEyedropper>(kToolEyedropper);
    AddTool<ToolMeasure>(kToolMeasure);
    AddAnnotationTool();
    AddMoveBars();
    AddNavigationBars();
    AddSampleBars();
    CVEMOView::AddOverlay(20, PaintBounds);
}

#include "ui/tools/tools.h"

#include "ui/shell/main_frame.h"
#include "ui/shell/view.h"
#include "ui/tools/brush_tool.h"
#include "ui/tools/freehand_marquee_tool.h"
#include "ui/tools/lasso_tools.h"
#include "ui/tools/left_tool_bar.h"
#include "ui/tools/magnetic_lasso_tool.h"
#include "ui/tools/marquee_tool.h"
#include "ui/tools/move_tool.h"
#include "ui/tools/navigation_tools.h"
#include "ui/tools/option_bar.h"
#include "ui/tools/selection_options.h"
#include "ui/tools/tool_bars.h"
#include "ui/tools/tool_table.h"
#include "ui/tools/wand_tools.h"

namespace {

// The move tool can frame the current layer.
void PaintBounds(QPainter& painter, const CVEMOView& view) {
    const ToolSettings& tools = view.Frame().Tools();
    if (tools.Current() != kToolMove || !tools.options.m_bMoveShowBounds) return;
    const QRectF bounds = view.Map().ToView(QRectF(view.GetDocument()->CurrentRect()));
    painter.setPen(QPen(QColor(0, 0, 0, 90), 1));
    painter.setBrush(Qt::NoBrush);
    painter.drawRect(bounds.adjusted(-1.5, -1.5, 0.5, 0.5));
    painter.setPen(QPen(Qt::white, 1));
    painter.drawRect(bounds.adjusted(-0.5, -0.5, -0.5, -0.5));
}

}  // namespace

void AddTools(CMainFrame& frame) {
    AddTool<ToolBrush>(kToolBrush);
    AddTool<ToolBrush>(kToolPencil);
    AddTool<ToolBrush>(kToolColorReplace);
    AddTool<ToolBrush>(kToolPatternStamp);
    AddTool<ToolRectMarquee>(kToolRectMarquee);
    AddTool<ToolEllipseMarquee>(kToolEllipseMarquee);
    AddTool<ToolFreehandMarquee>(kToolFreehandMarquee);
    AddTool<ToolLasso>(kToolLasso);
    AddTool<ToolPolygonLasso>(kToolPolygonLasso);
    AddTool<ToolMagneticLasso>(kToolMagneticLasso);
    AddTool<ToolMagicWand>(kToolMagicWand);
    AddTool<ToolQuickSelect>(kToolQuickSelect);
    AddTool<ToolMove>(kToolMove);
    AddTool<ToolHand>(kToolHand);
    AddTool<ToolZoomIn>(kToolZoomIn);
    AddTool<ToolZoomOut>(kToolZoomOut);
    AddToolBars();
    CVEMOView::AddOverlay(20, PaintBounds);

    auto* options = new OptionBar(frame);
    FollowSelectionOptions(frame, *options);
    frame.AddBar(Qt::TopToolBarArea, options);
    frame.AddBar(Qt::LeftToolBarArea, new CLeftToolBar(frame));
    frame.SetToolFactory(MakeTool);
}

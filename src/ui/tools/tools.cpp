#include "ui/tools/tools.h"

#include <QLabel>
#include <QStatusBar>

#include "ui/shell/main_frame.h"
#include "ui/shell/view.h"
#include "ui/tools/brush_tool.h"
#include "ui/tools/custom_shape_tool.h"
#include "ui/tools/freehand_marquee_tool.h"
#include "ui/tools/lasso_tools.h"
#include "ui/tools/left_tool_bar.h"
#include "ui/tools/magnetic_lasso_tool.h"
#include "ui/tools/marquee_tool.h"
#include "ui/tools/move_tool.h"
#include "ui/tools/navigation_tools.h"
#include "ui/tools/option_bar.h"
#include "ui/tools/selection_options.h"
#include "ui/tools/shape_models.h"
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

// The status bar says how the tool is used, wherever no menu item says what it does.
void ShowHints(CMainFrame& frame) {
    auto* hint = new QLabel;
    hint->setIndent(4);
    // A long one must not widen the window.
    hint->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    frame.statusBar()->addWidget(hint, 1);
    const auto show = [hint](ToolId tool) { hint->setText(ToolRowOf(tool).hint); };
    QObject::connect(&frame.Tools(), &ToolSettings::ToolChanged, hint, show);
    show(frame.Tools().Current());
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
    AddTool<ToolCustomShape>(kToolCustomShape);
    AddTool<ToolMove>(kToolMove);
    AddTool<ToolHand>(kToolHand);
    AddTool<ToolZoomIn>(kToolZoomIn);
    AddTool<ToolZoomOut>(kToolZoomOut);
    AddToolBars();
    CVEMOView::AddOverlay(20, PaintBounds);
    new CFreeShapeModelDlg(frame);

    auto* options = new OptionBar(frame);
    FollowSelectionOptions(frame, *options);
    frame.AddBar(Qt::TopToolBarArea, options);
    frame.AddBar(Qt::LeftToolBarArea, new CLeftToolBar(frame));
    ShowHints(frame);
    frame.SetToolFactory(MakeTool);
}

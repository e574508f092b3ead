#include "ui/tools/tools.h"

#include <QLabel>
#include <QStatusBar>

#include "ui/canvas/tool_settings.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/left_tool_bar.h"
#include "ui/tools/navigate/navigate_tools.h"
#include "ui/tools/option_bar.h"
#include "ui/tools/paint/paint_tools.h"
#include "ui/tools/retouch/retouch_tools.h"
#include "ui/tools/select/select_tools.h"
#include "ui/tools/shape/shape_tools.h"
#include "ui/tools/tool_table.h"

namespace {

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
    frame.AddBar(Qt::TopToolBarArea, new OptionBar(frame));
    AddSelectTools(frame);
    AddPaintTools(frame);
    AddRetouchTools(frame);
    AddShapeTools(frame);
    AddNavigateTools(frame);
    frame.AddBar(Qt::LeftToolBarArea, new CLeftToolBar(frame));
    ShowHints(frame);
    frame.SetToolFactory(MakeTool);
    // The bar was made before the families described it.
    frame.Tools().Choose(frame.Tools().Current());
}

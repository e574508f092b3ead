/*
 * Registers the marquees, lassos and wands, adds their option bars, and then ties the selection
 * options to the frame's bar.
 */
#include "ui/tools/select/select_tools.h"

#include "ui/shell/main_frame.h"
#include "ui/tools/select/freehand_marquee_tool.h"
#include "ui/tools/select/lasso_tools.h"
#include "ui/tools/select/magnetic_lasso_tool.h"
#include "ui/tools/select/marquee_tool.h"
#include "ui/tools/select/selection_options.h"
#include "ui/tools/select/wand_tools.h"
#include "ui/tools/tool_table.h"

void AddSelectTools(CMainFrame& frame) {
    AddTool<ToolRectMarquee>(kToolRectMarquee);
    AddTool<ToolEllipseMarquee>(kToolEllipseMarquee);
    AddTool<ToolFreehandMarquee>(kToolFreehandMarquee);
    AddTool<ToolLasso>(kToolLasso);
    AddTool<ToolPolygonLasso>(kToolPolygonLasso);
    AddTool<ToolMagneticLasso>(kToolMagneticLasso);
    AddTool<ToolMagicWand>(kToolMagicWand);
    AddTool<ToolQuickSelect>(kToolQuickSelect);
    AddSelectionBars();
    // The option bar is looked up among the frame's children and used without a test, so it must
    // exist before this call.
    FollowSelectionOptions(frame, *frame.findChild<OptionBar*>());
}

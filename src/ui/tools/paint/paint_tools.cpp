/*
 * Registers the painting tools under their ids and then their option bars. Four ids share
 * ToolBrush, so what tells them apart has to come from the options and not from the class.
 */
#include "ui/tools/paint/paint_tools.h"

#include "ui/tools/paint/brush_tool.h"
#include "ui/tools/paint/clone_tools.h"
#include "ui/tools/paint/eraser_tools.h"
#include "ui/tools/paint/fill_tools.h"
#include "ui/tools/paint/glass_pen_tool.h"
#include "ui/tools/paint/history_tools.h"
#include "ui/tools/tool_table.h"

void AddPaintTools(CMainFrame&) {
    AddTool<ToolBrush>(kToolBrush);
    AddTool<ToolBrush>(kToolPencil);
    AddTool<ToolBrush>(kToolColorReplace);
    AddTool<ToolBrush>(kToolPatternStamp);
    AddTool<ToolGlassPen>(kToolGlassPen);
    AddTool<ToolCloneStamp>(kToolCloneStamp);
    AddTool<ToolHealingBrush>(kToolHealingBrush);
    AddTool<ToolHistoryBrush>(kToolHistoryBrush);
    AddTool<ToolArtHistoryBrush>(kToolArtHistoryBrush);
    AddTool<ToolEraser>(kToolEraser);
    AddTool<ToolBackgroundEraser>(kToolBackgroundEraser);
    AddTool<ToolMagicEraser>(kToolMagicEraser);
    AddTool<ToolPaintBucket>(kToolPaintBucket);
    // Bars are registered apart from the tools, so a new tool needs an entry in both places.
    // AddFillBars brings the gradient's bar too.
    AddPaintBars();
    AddStampBars();
    AddFillBars();
}

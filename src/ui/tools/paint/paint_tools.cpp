#include "ui/tools/paint/paint_tools.h"

#include "ui/tools/paint/brush_tool.h"
#include "ui/tools/tool_table.h"

void AddPaintTools(CMainFrame&) {
    AddTool<ToolBrush>(kToolBrush);
    AddTool<ToolBrush>(kToolPencil);
    AddTool<ToolBrush>(kToolColorReplace);
    AddTool<ToolBrush>(kToolPatternStamp);
    AddPaintBars();
    AddStampBars();
    AddFillBars();
}

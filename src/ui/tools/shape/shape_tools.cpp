#include "ui/tools/shape/shape_tools.h"

#include "ui/shell/main_frame.h"
#include "ui/tools/shape/custom_shape_tool.h"
#include "ui/tools/shape/shape_models.h"
#include "ui/tools/tool_table.h"

void AddShapeTools(CMainFrame& frame) {
    AddTool<ToolCustomShape>(kToolCustomShape);
    AddShapeBars();
    new CFreeShapeModelDlg(frame);
}

#include "ui/tools/retouch/retouch_tools.h"

#include "ui/tools/tool_table.h"

void AddRetouchTools(CMainFrame&) {
    AddRetouchBars();
    AddToneBars();
}

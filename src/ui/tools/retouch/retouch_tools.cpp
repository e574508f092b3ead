/*
 * Registers the retouching tools under their ids, then adds the option bars that belong to them.
 */
#include "ui/tools/retouch/retouch_tools.h"

#include "ui/tools/retouch/focus_tools.h"
#include "ui/tools/retouch/patch_tool.h"
#include "ui/tools/retouch/red_eye_tool.h"
#include "ui/tools/retouch/spot_healing_tool.h"
#include "ui/tools/retouch/toning_tools.h"
#include "ui/tools/tool_table.h"

void AddRetouchTools(CMainFrame&) {
    AddTool<ToolSpotHealing>(kToolSpotHealing);
    AddTool<ToolPatch>(kToolPatch);
    AddTool<ToolRedEye>(kToolRedEye);
    // Blur and sharpen are one class told apart by a flag, so each needs its own factory; the
    // tools named by type alone need none.
    AddTool(kToolBlur, [](CVEMOView& view) { return std::make_unique<ToolBlurSharpen>(view, false); });
    AddTool(kToolSharpen, [](CVEMOView& view) { return std::make_unique<ToolBlurSharpen>(view, true); });
    AddTool<ToolSmudge>(kToolSmudge);
    AddTool<ToolDodge>(kToolDodge);
    AddTool<ToolBurn>(kToolBurn);
    AddTool<ToolSponge>(kToolSponge);
    AddRetouchBars();
    AddToneBars();
}

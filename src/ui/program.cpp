/*
 * Brings the commands, tools and panels of the program to the main frame, with one call for each
 * part. The calls run from top to bottom, and none gives back a result.
 */
#include "ui/program.h"

#include "ui/adjust/adjust_commands.h"
#include "ui/color/color_commands.h"
#include "ui/devices/acquire.h"
#include "ui/devices/print.h"
#include "ui/edit/edit_commands.h"
#include "ui/file/file_commands.h"
#include "ui/file/new_dialog.h"
#include "ui/filter/filter_panel.h"
#include "ui/help/help_bar.h"
#include "ui/imitate/imitation_panel.h"
#include "ui/layer/layer_commands.h"
#include "ui/panels/panels.h"
#include "ui/select/select_commands.h"
#include "ui/shell/guides_dialog.h"
#include "ui/shell/recent_files.h"
#include "ui/shell/shell_commands.h"
#include "ui/style/style_commands.h"
#include "ui/tools/tools.h"
#include "ui/transform/transform_commands.h"
#include "ui/vector/shape_panel.h"

// A new part needs its header above and one call here, or nothing in this list brings it to the
// frame. Mind the place of the call: a later part finds the frame as the earlier ones have left
// it.
void AddAllRooms(CMainFrame& frame) {
    AddShellCommands(frame);
    AddNewCommand(frame);
    AddRecentFiles(frame);
    AddGuidesCommand(frame);
    AddFileCommands(frame);
    AddColorCommands(frame);
    AddAdjustCommands(frame);
    AddPrintCommands(frame);
    AddScanCommands(frame);
    AddSelectCommands(frame);
    AddTransformCommands(frame);
    AddLayerCommands(frame);
    AddEditCommands(frame);
    AddStyleCommands(frame);
    AddTools(frame);
    AddPanels(frame);
    AddShapePanel(frame);
    AddFilterPanel(frame);
    AddImitationPanel(frame);
    AddHelp(frame);
}

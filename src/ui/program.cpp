#include "ui/program.h"

#include "ui/adjust/adjust_commands.h"
#include "ui/devices/acquire.h"
#include "ui/devices/print.h"
#include "ui/help/help_bar.h"
#include "ui/image/color_commands.h"
#include "ui/image/file_commands.h"
#include "ui/image/new_dialog.h"
#include "ui/panels/panels.h"
#include "ui/select/select_commands.h"
#include "ui/shell/guides_dialog.h"
#include "ui/shell/recent_files.h"
#include "ui/shell/shell_commands.h"
#include "ui/tools/tools.h"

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
    AddTools(frame);
    AddPanels(frame);
    AddHelp(frame);
}

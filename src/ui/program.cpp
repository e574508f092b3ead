#include "ui/program.h"

#include "ui/adjust/pixel_commands.h"
#include "ui/image/color_commands.h"
#include "ui/image/file_commands.h"
#include "ui/panels/panels.h"
#include "ui/select/select_commands.h"
#include "ui/shell/shell_commands.h"
#include "ui/tools/tools.h"

void AddAllRooms(CMainFrame& frame) {
    AddShellCommands(frame);
    AddFileCommands(frame);
    AddColorCommands(frame);
    AddPixelCommands(frame);
    AddSelectCommands(frame);
    AddTools(frame);
    AddPanels(frame);
}

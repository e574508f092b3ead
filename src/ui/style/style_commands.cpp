#include "ui/style/style_commands.h"

void AddStyleCommands(CMainFrame&) {}

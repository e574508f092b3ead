#include "ui/edit/edit_commands.h"

void AddEditCommands(CMainFrame&) {}

#include "ui/transform/transform_commands.h"

void AddTransformCommands(CMainFrame&) {}

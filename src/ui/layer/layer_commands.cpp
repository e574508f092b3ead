#include "ui/layer/layer_commands.h"

void AddLayerCommands(CMainFrame&) {}

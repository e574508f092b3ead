#include "ui/vector/shape_panel.h"

void AddShapePanel(CMainFrame&) {}

#include "ui/filter/filter_panel.h"

void AddFilterPanel(CMainFrame&) {}

#include "ui/imitate/imitation_panel.h"

void AddImitationPanel(CMainFrame&) {}

#pragma once

class CMainFrame;

// The filter panel and the command that shows it.
void AddFilterPanel(CMainFrame& frame);

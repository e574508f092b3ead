#pragma once

class CMainFrame;

// Brings the tools, their bars and the tool box to the main window.
void AddTools(CMainFrame& frame);

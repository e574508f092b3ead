#pragma once

class CMainFrame;

// Brings the panels to the main window.
void AddPanels(CMainFrame& frame);

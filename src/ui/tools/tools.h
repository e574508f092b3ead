#pragma once

class CMainFrame;

// Brings the tools, their bars and the tool box to the main window.
void AddTools(CMainFrame& frame);

// The bars of brush, hand, zoom and move.
void AddBasicBars();

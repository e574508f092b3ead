#pragma once

class CMainFrame;

// The marquees, lassos and wands.
void AddSelectTools(CMainFrame& frame);

// Their option bars.
void AddSelectionBars();

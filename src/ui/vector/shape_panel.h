#pragma once

class CMainFrame;

// The panel on which the current shape is set up.
void AddShapePanel(CMainFrame& frame);

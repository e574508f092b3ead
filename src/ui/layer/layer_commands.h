#pragma once

class CMainFrame;

// The commands that make, fill and delete layers, and the gradient tool.
void AddLayerCommands(CMainFrame& frame);

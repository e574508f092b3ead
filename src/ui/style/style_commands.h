#pragma once

class CMainFrame;
class CMaskBitmap;

// Shadows, glows, bevels and overlays, layer blending, and the contraction and expansion of contents.
void AddStyleCommands(CMainFrame& frame);
void AddContentScaleCommands(CMainFrame& frame);

// All but the blending need a selection. The user is told when there is none.
bool HasSelectionToStyle(CMainFrame& frame, const CMaskBitmap& selection);

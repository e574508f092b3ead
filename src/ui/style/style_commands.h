#pragma once

class CMainFrame;
class CMaskBitmap;

// Shadows, glows, bevels and overlays, layer blending, and the contraction and expansion of contents.
void AddStyleCommands(CMainFrame& frame);
void AddContentScaleCommands(CMainFrame& frame);

// The styles need a selection, or a text that has become an image. The user is told when there is none.
bool HasSelectionToStyle(CMainFrame& frame, const CMaskBitmap& shape);

#pragma once

class CMainFrame;

// Shadows, glows, bevels and overlays, layer blending, and the contraction and expansion of contents.
void AddStyleCommands(CMainFrame& frame);
void AddContentScaleCommands(CMainFrame& frame);

#pragma once

class CMainFrame;

// The corrections of tone and colour.
void AddAdjustCommands(CMainFrame& frame);

// Those that ask nothing: desaturate, invert, equalise.
void AddPixelCommands(CMainFrame& frame);

// One function a dialog.
void AddBrightnessContrast(CMainFrame& frame);
void AddPosterize(CMainFrame& frame);
void AddShadowHighlight(CMainFrame& frame);
void AddThreshold(CMainFrame& frame);

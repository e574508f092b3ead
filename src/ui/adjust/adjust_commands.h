#pragma once

class CMainFrame;

// The corrections of tone and colour.
void AddAdjustCommands(CMainFrame& frame);

// Those that ask nothing: desaturate, invert, equalise.
void AddPixelCommands(CMainFrame& frame);

// One function a dialog.
void AddAutoColor(CMainFrame& frame);
void AddBrightnessContrast(CMainFrame& frame);
void AddChannelMixer(CMainFrame& frame);
void AddCurves(CMainFrame& frame);
void AddExposure(CMainFrame& frame);
void AddGradientMap(CMainFrame& frame);
void AddHueSaturation(CMainFrame& frame);
void AddLevels(CMainFrame& frame);
void AddMatchColor(CMainFrame& frame);
void AddPhotoFilter(CMainFrame& frame);
void AddPosterize(CMainFrame& frame);
void AddReplaceColor(CMainFrame& frame);
void AddSelectiveColor(CMainFrame& frame);
void AddShadowHighlight(CMainFrame& frame);
void AddThreshold(CMainFrame& frame);

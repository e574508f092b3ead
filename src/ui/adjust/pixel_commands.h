#pragma once

class CMainFrame;

// The commands that change pixels without a dialog: desaturate, invert, equalise.
void AddPixelCommands(CMainFrame& frame);

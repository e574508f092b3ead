#pragma once

class CMainFrame;

// What helps the eye around every picture: grid, rulers and the colour of the workspace.
void AddGuidesCommand(CMainFrame& frame);

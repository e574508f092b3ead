#pragma once

class CMainFrame;

// The commands of the menu 选择.
void AddSelectCommands(CMainFrame& frame);

#pragma once

class CMainFrame;

// The clipboard, filling and stroking, and the other commands of the menu 编辑.
void AddEditCommands(CMainFrame& frame);

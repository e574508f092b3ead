#pragma once

class CMainFrame;

// Opening and saving pictures: the dialogs, and what the program saves with.
void AddFileCommands(CMainFrame& frame);

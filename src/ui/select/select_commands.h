#pragma once

class CMainFrame;
class CVEMODoc;

// The commands of the menu 选择.
void AddSelectCommands(CMainFrame& frame);

// Reselect brings it back.
void RemoveSelection(CVEMODoc& document);

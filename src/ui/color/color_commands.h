#pragma once

class CMainFrame;

// Colour management, the colour board and the colour modes, as commands.
void AddColorCommands(CMainFrame& frame);

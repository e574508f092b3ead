#pragma once

class CMainFrame;

// Colour management and the colour board, as commands.
void AddColorCommands(CMainFrame& frame);

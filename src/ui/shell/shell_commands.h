#pragma once

class CMainFrame;

// Files, history, screen modes and help: the commands that the shell itself answers.
void AddShellCommands(CMainFrame& frame);

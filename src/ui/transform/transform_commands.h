#pragma once

class CMainFrame;

// Sizes, turns, trimming and warps, and the other operations of the menu 图像.
void AddTransformCommands(CMainFrame& frame);

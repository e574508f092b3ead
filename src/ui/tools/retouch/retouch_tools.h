#pragma once

class CMainFrame;

// Healing, patch and red eye; blur, sharpen and smudge; dodge, burn and sponge.
void AddRetouchTools(CMainFrame& frame);

// Their option bars.
void AddRetouchBars();
void AddToneBars();

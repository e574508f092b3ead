#pragma once

class CMainFrame;

// The brushes, stamps, erasers and fills.
void AddPaintTools(CMainFrame& frame);

// Their option bars.
void AddPaintBars();
void AddStampBars();
void AddFillBars();

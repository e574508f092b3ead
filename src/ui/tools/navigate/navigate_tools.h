#pragma once

class CMainFrame;

// The tools that move and look: move, hand, zoom, notes, eyedropper, measure.
void AddNavigateTools(CMainFrame& frame);

// Their option bars.
void AddMoveBars();
void AddNavigationBars();
void AddSampleBars();

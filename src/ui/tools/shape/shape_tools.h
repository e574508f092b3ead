#pragma once

class CMainFrame;

// Shapes, text, crop and slices.
void AddShapeTools(CMainFrame& frame);

// Their option bars.
void AddShapeBars();

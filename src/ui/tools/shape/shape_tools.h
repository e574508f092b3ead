#pragma once

#include "core/tools/tool_id.h"

class CMainFrame;

// Shapes, text, crop and slices.
void AddShapeTools(CMainFrame& frame);

// Their option bars.
void AddShapeBars();

// Whether a tool is one of those that share the bar of pens and shapes.
bool DrawsShapes(ToolId tool);

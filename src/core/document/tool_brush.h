#pragma once

#include "core/document/tool_id.h"
#include "core/document/tool_options.h"

// Brings the brush panel's values into the state that a tool begins with: its size and spacing, its texture and
// how it combines with the layer.
void PrepareBrush(ToolId tool, ToolOptions& options);

// The brush and the pencil keep their own copies of what was set on the blend page; this stores them after a
// change on the panel, and the size and opacity with them.
void RememberBrush(ToolId tool, ToolOptions& options);

// Whether a tool paints with the brush at all.
bool UsesBrush(ToolId tool);

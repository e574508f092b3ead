#pragma once

#include "core/tools/tool_id.h"
#include "core/tools/tool_options.h"

// Brings the brush panel's values into the state that a tool begins with: its size and spacing, its texture
// and how it combines with the layer.
void PrepareBrush(ToolId tool, ToolOptions& options);

// Takes over into the brush panel's values what was changed on the tool's option bar; the others stay.
void FollowOptionBar(ToolId tool, ToolOptions& options);

// Some tools keep what was set for them on the panel's pages: the brush and the pencil the blend page, how
// the texture shows and what a dab starts from; the pattern stamp its opacity; the paint bucket how its
// pattern shows. This stores it after a change on the panel, and the size with it.
void RememberBrush(ToolId tool, ToolOptions& options);

// Whether a tool paints with the brush at all.
bool UsesBrush(ToolId tool);

// Which pages of the brush panel a tool has a use for.
struct BrushPages {
    bool shape = true;
    bool texture = true;
    bool mix = true;
    bool element = true;  // many tips
    bool color = true;    // colour and changes along the stroke
};
BrushPages BrushPagesOf(ToolId tool);

// The brush that a tool paints with: what is set on a page that is of no use for it does not act.
BrushSettings BrushOf(ToolId tool, const ToolOptions& options);

#pragma once

#include "core/document/layer_image.h"
#include "core/tools/tool_id.h"
#include "ui/tools/option_bar.h"

// The options that the selection tools have in common, under each tool's own names. The last ones are null
// where a tool does not have them.
struct SelectionOptions {
    ToolId tool;
    OptionValue mode;
    OptionValue feather;
    OptionValue antiAlias;
    OptionValue style = nullptr;  // a SelectToolOptions::SizeStyle
    OptionValue width = nullptr;
    OptionValue height = nullptr;
    OptionValue tolerance = nullptr;
};

// Null for a tool that is none of the selection tools.
const SelectionOptions* SelectionOptionsOf(ToolId tool);

// Softens a layer's selection as its tool's bar asks, always from the hard mask: by the feather, else by 3
// pixels when the edge is to be smooth. Fails when the selection is too small for a feather.
Status SoftenSelection(CLayerImage& layer, const SelectionOptions& names, const ToolOptions& options);

// Works the current selection out again after one of its tool's options was changed on the bar.
void ReapplyToolOptions(CMainFrame& frame, OptionValue changed);

// From now on a finished entry changes the selection, and the bar shows the selection's size.
void FollowSelectionOptions(CMainFrame& frame, OptionBar& bar);

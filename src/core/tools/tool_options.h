#pragma once

#include <QRgb>

#include "core/brush/brush_settings.h"
#include "core/tools/navigate_tool_options.h"
#include "core/tools/paint_tool_options.h"
#include "core/tools/retouch_tool_options.h"
#include "core/tools/select_tool_options.h"
#include "core/tools/shape_tool_options.h"

// The options of all families of tools, as their option bars show them. Numbers and rows are plain ints,
// check boxes 0 or 1, so that a bar can be bound to them. Tools read these values, never a widget; a change
// on a bar is stored at once. An option is added to its family's struct, not here.
struct ToolOptions : SelectToolOptions,
                     PaintToolOptions,
                     RetouchToolOptions,
                     ShapeToolOptions,
                     NavigateToolOptions {
    // The pages of the brush panel.
    BrushSettings brush;

    // The two current colours.
    QRgb foreground = 0xffffffff;
    QRgb background = 0xff9b9b9b;
};

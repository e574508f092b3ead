#pragma once

#include "core/vector/shape_look.h"

struct ToolOptions;

// The look of the next shape: colours, width and gradients from the shape panel, the filling from the shape
// bar.
ShapeLook NextShapeLook(const ToolOptions& options);

// A gradient that is called for and was never made runs from the foreground colour to the background colour.
void ProvideGradients(ShapeLook& look, const ToolOptions& options);

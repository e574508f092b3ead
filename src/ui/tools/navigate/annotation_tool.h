#pragma once

#include "ui/canvas/canvas_tool.h"

// A click on a note of the current layer opens it; a click elsewhere begins a new one.
class ToolAnnotation : public CanvasTool {
  public:
    using CanvasTool::CanvasTool;

    // Not at the press: the window would open under a button that is still down.
    void Release(const CanvasEvent& event) override;
};

// The tool, the buttons of its bar, and the markers that every view shows for notes.
void AddAnnotationTool();

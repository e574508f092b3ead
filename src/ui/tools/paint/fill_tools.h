#pragma once

#include "ui/canvas/canvas_tool.h"

// Fills the region of like colour around a click with the foreground colour or the brush's texture.
class ToolPaintBucket : public CanvasTool {
  public:
    using CanvasTool::CanvasTool;

    void Press(const CanvasEvent& event) override;
};

// Erases that region.
class ToolMagicEraser : public CanvasTool {
  public:
    using CanvasTool::CanvasTool;

    void Press(const CanvasEvent& event) override;
};

#pragma once

#include "core/vector/shape_drag.h"
#include "ui/tools/shape/shape_tool.h"

// The tools that work on a shape that is there: the one under the mouse, or else the current one.

class ToolDeleteShape : public CanvasTool {
  public:
    using CanvasTool::CanvasTool;
    void Press(const CanvasEvent& event) override;
};

// Copies once for each time that it is chosen.
class ToolCopyShape : public CanvasTool {
  public:
    using CanvasTool::CanvasTool;
    void Release(const CanvasEvent& event) override;

  private:
    bool m_armed = true;
};

class ShapeDragTool : public ShapeTool {
  public:
    ShapeDragTool(CVEMOView& view, ShapeDrag::Kind kind) : ShapeTool(view), m_kind(kind) {}
    void Press(const CanvasEvent& event) override;

  private:
    ShapeDrag::Kind m_kind;
};

class ToolStretchShape : public ShapeDragTool {
  public:
    explicit ToolStretchShape(CVEMOView& view) : ShapeDragTool(view, ShapeDrag::ResizeShape) {}
};

class ToolRotateShape : public ShapeDragTool {
  public:
    explicit ToolRotateShape(CVEMOView& view) : ShapeDragTool(view, ShapeDrag::RotateShape) {}
};

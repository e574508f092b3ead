#pragma once

#include "ui/canvas/canvas_tool.h"

// Scrolls the picture by dragging it.
class ToolHand : public CanvasTool {
    Q_OBJECT

  public:
    using CanvasTool::CanvasTool;

    void Press(const CanvasEvent& event) override { m_last = event.view; }
    void Move(const CanvasEvent& event) override;

  private:
    QPoint m_last;
};

// One step larger at each click, about the clicked point.
class ToolZoomIn : public CanvasTool {
    Q_OBJECT

  public:
    using CanvasTool::CanvasTool;
    void Press(const CanvasEvent& event) override;
};

class ToolZoomOut : public CanvasTool {
    Q_OBJECT

  public:
    using CanvasTool::CanvasTool;
    void Press(const CanvasEvent& event) override;
};

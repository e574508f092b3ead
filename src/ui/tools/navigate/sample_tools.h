#pragma once

#include <QLine>
#include <optional>

#include "ui/canvas/canvas_tool.h"

// Makes the colour of all visible layers under the mouse the foreground colour.
class ToolEyedropper : public CanvasTool {
  public:
    using CanvasTool::CanvasTool;

    void Press(const CanvasEvent& event) override;
    void Move(const CanvasEvent& event) override { Press(event); }
};

// Draws an arrow and tells the option bar its end, extent, angle and length, in pixels of the window.
class ToolMeasure : public CanvasTool {
  public:
    explicit ToolMeasure(CVEMOView& view);

    void Press(const CanvasEvent& event) override { m_start = event.view; }
    void Move(const CanvasEvent& event) override;
    void Cancel() override;
    void Paint(QPainter& painter, const ViewMap&) override;

  private:
    QPoint m_start;
    std::optional<QLine> m_arrow;
};

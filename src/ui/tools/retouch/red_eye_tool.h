#pragma once

#include <optional>

#include "ui/canvas/canvas_tool.h"

// Darkens the pupil in a box that is dragged around an eye.
class ToolRedEye : public CanvasTool {
  public:
    using CanvasTool::CanvasTool;

    void Press(const CanvasEvent& event) override { m_press = m_mouse = event; }
    void Move(const CanvasEvent& event) override;
    void Release(const CanvasEvent& event) override;
    void Cancel() override;
    void Paint(QPainter& painter, const ViewMap& map) override;

  private:
    QRect Box() const;  // in the layer

    std::optional<CanvasEvent> m_press;
    CanvasEvent m_mouse;
};

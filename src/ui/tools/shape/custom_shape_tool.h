#pragma once

#include <optional>

#include "ui/canvas/canvas_tool.h"

// Selects a ready-made figure in its own size. The dragged rectangle says where its top left corner comes.
class ToolCustomShape : public CanvasTool {
    Q_OBJECT

  public:
    using CanvasTool::CanvasTool;

    void Press(const CanvasEvent& event) override;
    void Move(const CanvasEvent& event) override;
    void Release(const CanvasEvent& event) override;
    void Cancel() override;
    void Paint(QPainter& painter, const ViewMap& map) override;

  private:
    std::optional<QPoint> m_start;  // canvas; while the mouse is down
    QPoint m_end;
};

#pragma once

#include <vector>

#include "ui/canvas/canvas_tool.h"
#include "ui/shell/command_table.h"

// The tools with which the region of a gradient is outlined. Esc gives them up.

// Gets the corners of a finished outline, in canvas pixels.
using OutlineHandler = void (*)(const CommandContext& context, const std::vector<QPoint>& outline);

class RegionTool : public CanvasTool {
  public:
    // A tool that a command lends has a `hint`, and ends with its outline.
    RegionTool(CVEMOView& view, OutlineHandler handler, const QString& hint = {});

    void Cancel() override;
    void Paint(QPainter& painter, const ViewMap& map) override;
    QString Hint() const override { return m_hint; }
    bool IsBusy() const override { return !m_line.empty(); }

  protected:
    void Extend(const CanvasEvent& event);
    void Finish();

    std::vector<QPoint> m_line;

  private:
    const OutlineHandler m_handler;
    const QString m_hint;
};

// One drag draws the outline.
class ToolGradient : public RegionTool {
  public:
    using RegionTool::RegionTool;

    void Press(const CanvasEvent& event) override { Extend(event); }
    void Move(const CanvasEvent& event) override { Extend(event); }
    void Release(const CanvasEvent&) override { Finish(); }
    bool RightPressEndsDrag() const override { return true; }
};

// Clicks set corners and drags draw freely, until the right button closes the outline.
class FreePolygonTool : public RegionTool {
  public:
    FreePolygonTool(CVEMOView& view, OutlineHandler handler);

    void Press(const CanvasEvent& event) override { Extend(event); }
    void Move(const CanvasEvent& event) override { Extend(event); }
    void RightPress(const CanvasEvent&) override { Finish(); }
};

// A drag from the middle of a polygon with equal sides to one of its corners.
class EquilateralTool : public RegionTool {
  public:
    EquilateralTool(CVEMOView& view, OutlineHandler handler, int sides);

    void Press(const CanvasEvent& event) override;
    void Move(const CanvasEvent& event) override;
    void Release(const CanvasEvent& event) override;

  private:
    const int m_sides;
    QPoint m_centre;
};

#pragma once

#include <optional>
#include <vector>

#include "ui/canvas/canvas_tool.h"

// Mends an area with the pixels of another: one drag draws its outline, which becomes the selection, and a
// drag from inside carries that to the other place. Further drags try other places for the same area.
class ToolPatch : public CanvasTool {
  public:
    using CanvasTool::CanvasTool;

    void Press(const CanvasEvent& event) override;
    void Move(const CanvasEvent& event) override;
    void Release(const CanvasEvent& event) override;
    void RightPress(const CanvasEvent& event) override;
    void Cancel() override;
    void Paint(QPainter& painter, const ViewMap& map) override;

  private:
    CObjSelect& Selection() const { return Layer().selection; }
    void PlaceSelection(QPoint origin);
    void CloseOutline();
    void Drop(QPoint from);

    std::vector<QPoint> m_line;           // layer pixels, while an outline is drawn
    std::optional<QPoint> m_carriedFrom;  // the selection's origin at the press, while it is carried
    QPoint m_grip;                        // the mouse, from that origin
};

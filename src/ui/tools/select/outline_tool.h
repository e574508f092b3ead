#pragma once

#include <optional>
#include <vector>

#include "ui/tools/select/selection_tool.h"

// A line drawn over the picture that becomes a selection when it is closed. It is given up when another layer
// becomes the current one.
class OutlineTool : public SelectionTool {
    Q_OBJECT

  public:
    OutlineTool(CVEMOView& view, ToolId tool);

    void Cancel() override;
    void Paint(QPainter& painter, const ViewMap& map) override;
    bool IsBusy() const override { return !m_line.empty(); }

  protected:
    // Combines the polygon through these corners (canvas pixels) with the selection.
    void Close(std::vector<QPoint> corners);

    std::vector<QPoint> m_line;  // canvas pixels
};

// An outline that is drawn in one go. While Shift is held it runs straight.
class DrawnOutlineTool : public OutlineTool {
    Q_OBJECT

  public:
    using OutlineTool::OutlineTool;

  protected:
    void Begin(const CanvasEvent& event) override;
    void Follow(const CanvasEvent& event) override;
    void End(const CanvasEvent& event) override;
    bool SelectsByDragOnly() const override { return true; }
    // Where the outline runs when the mouse is at a canvas pixel.
    virtual QPoint Held(QPoint point) const { return point; }
    // The mouse came this way after the press.
    virtual void Finish(const std::vector<QPoint>& way, bool isClick) = 0;

  private:
    std::optional<size_t> m_straightFrom;  // the length of the line when Shift went down
};

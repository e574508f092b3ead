#pragma once

#include "ui/tools/navigate/move_tool.h"
#include "ui/tools/shape/band_tool.h"

// Each drag adds a slice to the current layer; the right button opens the menu of slices.
class ToolSlice : public BandTool {
  public:
    using BandTool::BandTool;

    void RightPress(const CanvasEvent& event) override;

  private:
    void UseBand(const QRect& band, QPoint press) override;
};

void DrawSlices(QPainter& painter, const CVEMOView& view);

// For the move tool: the topmost slice at a point.
ToolMove::Mover FindSlice(const CVEMOView& view, const CanvasEvent& press);

#pragma once

#include "ui/tools/shape/band_tool.h"

// Selects a ready-made figure in its own size. The dragged rectangle says where its top left corner comes. A
// press on a vector shape takes hold of that, as with the tools that draw them.
class ToolCustomShape : public BandTool {
  public:
    using BandTool::BandTool;

    void Cancel() override;

  private:
    void UseBand(const QRect& band, QPoint press) override;
    bool Grab(const CanvasEvent& event) override;
    void Drag(const CanvasEvent& event) override;
    void Drop() override;
};

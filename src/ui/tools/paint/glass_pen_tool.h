#pragma once

#include "ui/tools/tip_tool.h"

// Draws the colours around the tip into it, like a drop of water.
class ToolGlassPen : public TipTool {
  public:
    explicit ToolGlassPen(CVEMOView& view) : TipTool(view, QStringLiteral("玻璃水笔")) {}

  protected:
    DabFunction Prepare(const CanvasEvent& press, const QImage& tip) override;
};

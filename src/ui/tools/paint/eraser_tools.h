#pragma once

#include "ui/tools/tip_tool.h"

// Erases, or covers with one of the two current colours.
class ToolEraser : public TipTool {
  public:
    explicit ToolEraser(CVEMOView& view) : TipTool(view, QStringLiteral("橡皮擦")) {}

  protected:
    DabFunction Prepare(const CanvasEvent& press, const QImage& tip) override;
};

// Erases what is like a sample and leaves the rest.
class ToolBackgroundEraser : public TipTool {
  public:
    explicit ToolBackgroundEraser(CVEMOView& view) : TipTool(view, QStringLiteral("背景橡皮擦")) {}

  protected:
    DabFunction Prepare(const CanvasEvent& press, const QImage& tip) override;
};

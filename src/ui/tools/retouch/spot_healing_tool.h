#pragma once

#include "ui/tools/tip_tool.h"

// Covers a small flaw with what surrounds it.
class ToolSpotHealing : public TipTool {
  public:
    explicit ToolSpotHealing(CVEMOView& view) : TipTool(view, QStringLiteral("污点修复")) {}

  protected:
    DabFunction Prepare(const CanvasEvent& press, const QImage& tip) override;
};

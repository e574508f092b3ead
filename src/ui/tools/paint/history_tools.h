#pragma once

#include <algorithm>

#include "ui/tools/tip_tool.h"

// Paints from the step that is marked in the history list.
class ToolHistoryBrush : public TipTool {
  public:
    explicit ToolHistoryBrush(CVEMOView& view) : TipTool(view, QStringLiteral("历史记录画笔")) {}

  protected:
    DabFunction Prepare(const CanvasEvent& press, const QImage& tip) override;
};

// The same in stamps along the edges of that step.
class ToolArtHistoryBrush : public TipTool {
  public:
    explicit ToolArtHistoryBrush(CVEMOView& view) : TipTool(view, QStringLiteral("历史记录艺术画笔")) {}

  protected:
    DabFunction Prepare(const CanvasEvent& press, const QImage& tip) override;
    int Spacing() const override { return std::max(Brush().spacing, Brush().size / 8); }
};

#pragma once

#include <algorithm>
#include <optional>

#include "core/brush/history_brush.h"
#include "ui/tools/tip_tool.h"

// Paints from the step that is marked in the history list.
class HistoryTool : public TipTool {
  protected:
    using TipTool::TipTool;

    // That step as the layer lies now, in the channel that is being painted. The user is told when it can't
    // be read.
    std::optional<Snapshot> MarkedSnapshot();

  private:
    Snapshot InTodaysShape(const PictureStore::Handle& step, const QTransform& way);

    // What the last stroke painted from, when the layer was turned or scaled since that step.
    Snapshot m_reshaped;
    PictureStore::Handle m_step;
    QTransform m_way;
};

// Brings it back as it was.
class ToolHistoryBrush : public HistoryTool {
  public:
    explicit ToolHistoryBrush(CVEMOView& view) : HistoryTool(view, QStringLiteral("历史记录画笔")) {}

  protected:
    DabFunction Prepare(const CanvasEvent& press, const QImage& tip) override;
};

// Lays stamps along its edges.
class ToolArtHistoryBrush : public HistoryTool {
  public:
    explicit ToolArtHistoryBrush(CVEMOView& view) : HistoryTool(view, QStringLiteral("历史记录艺术画笔")) {}

  protected:
    DabFunction Prepare(const CanvasEvent& press, const QImage& tip) override;
    int Spacing() const override { return std::max(Brush().spacing, Brush().size / 8); }
};

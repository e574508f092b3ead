#pragma once

#include <optional>

#include "ui/tools/tip_tool.h"

// Paints with pixels from another place of the layer. A click with Alt picks that place, or with Ctrl, since
// many window managers keep Alt for themselves. The view remembers it for both tools, and every stroke begins
// to copy there.
class CopyingTool : public TipTool {
  public:
    using TipTool::TipTool;

    void Paint(QPainter& painter, const ViewMap& map) override;

  protected:
    // The way from the press to the source. Nothing when the press picks the source, or lies on it, or when
    // there is none: then the user is told `missing`.
    std::optional<QPoint> WayToSource(const CanvasEvent& press, const QImage& tip, const QString& missing);
    void FirstDab(QPoint) override {}
};

class ToolCloneStamp : public CopyingTool {
  public:
    explicit ToolCloneStamp(CVEMOView& view) : CopyingTool(view, QStringLiteral("仿制图章")) {}

  protected:
    DabFunction Prepare(const CanvasEvent& press, const QImage& tip) override;
};

// Its dabs fade out, and a source serves one stroke.
class ToolHealingBrush : public CopyingTool {
  public:
    explicit ToolHealingBrush(CVEMOView& view) : CopyingTool(view, QStringLiteral("修复画笔")) {}

  protected:
    DabFunction Prepare(const CanvasEvent& press, const QImage& tip) override;
    bool Finish() override;
};

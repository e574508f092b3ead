#pragma once

#include <functional>

#include "ui/tools/stroke_tool.h"

// A stroke with one tip from its press to its release. A tool of this kind is the name of its step and the
// dab that it makes from its options.
class TipTool : public StrokeTool {
  public:
    TipTool(CVEMOView& view, const QString& step) : StrokeTool(view), m_step(step) {}

  protected:
    using DabFunction = std::function<QRect(QPoint center)>;
    // The dab of the stroke that begins; null when none does.
    virtual DabFunction Prepare(const CanvasEvent& press, const QImage& tip) = 0;

    const BrushSettings& Brush() const { return m_brush; }
    int Spacing() const override { return m_brush.spacing; }

  private:
    QString StepName() const final { return m_step; }
    bool Begin(const CanvasEvent& event) final;
    QRect Dab(QPoint point) final { return m_dab(point); }
    void Reset() final { m_dab = nullptr; }

    const QString m_step;
    BrushSettings m_brush;
    DabFunction m_dab;
};

// A tip for one use.
QImage BuildOneTip(const BrushSettings& brush);

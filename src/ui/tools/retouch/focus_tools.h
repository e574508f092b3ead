/*
 * Declares the tools that soften, sharpen or drag what is already in the layer. They supply a dab
 * function, and the base class drives it along the stroke.
 */
#pragma once

#include "ui/tools/tip_tool.h"

class ToolBlurSharpen : public TipTool {
  public:
    ToolBlurSharpen(CVEMOView& view, bool sharpens)
        : TipTool(view, sharpens ? QStringLiteral("锐化") : QStringLiteral("模糊")), m_sharpens(sharpens) {}

  protected:
    DabFunction Prepare(const CanvasEvent& press, const QImage& tip) override;

  private:
    const bool m_sharpens;
};

// Drags the colours under the press along, pixel by pixel.
class ToolSmudge : public TipTool {
  public:
    explicit ToolSmudge(CVEMOView& view) : TipTool(view, QStringLiteral("涂抹")) {}

  protected:
    DabFunction Prepare(const CanvasEvent& press, const QImage& tip) override;
    // The press only picks up colours; a dab there would lay them where they came from.
    void FirstDab(QPoint) override {}
    int Spacing() const override { return 1; }
};

/*
 * Declares three brushes that share the stroke handling of TipTool and differ in their name and in
 * the dab they prepare. A press yields one dab function, so options are read in Prepare and not
 * for each dab.
 */
#pragma once

#include "ui/tools/tip_tool.h"

// Lighter, darker, more or less saturated: once in each stroke.

class ToolDodge : public TipTool {
  public:
    explicit ToolDodge(CVEMOView& view) : TipTool(view, QStringLiteral("减淡")) {}

  protected:
    DabFunction Prepare(const CanvasEvent& press, const QImage& tip) override;
};

class ToolBurn : public TipTool {
  public:
    explicit ToolBurn(CVEMOView& view) : TipTool(view, QStringLiteral("加深")) {}

  protected:
    DabFunction Prepare(const CanvasEvent& press, const QImage& tip) override;
};

class ToolSponge : public TipTool {
  public:
    explicit ToolSponge(CVEMOView& view) : TipTool(view, QStringLiteral("海绵")) {}

  protected:
    DabFunction Prepare(const CanvasEvent& press, const QImage& tip) override;
};

/*
 * Each dab takes its colours from Before() or, without fromPicture, from the target's present
 * picture; strength and source are settled at the press.
 */
#include "ui/tools/paint/glass_pen_tool.h"

#include "core/brush/glass_pen.h"

TipTool::DabFunction ToolGlassPen::Prepare(const CanvasEvent&, const QImage& tip) {
    const int strength = PercentToByteBelowFull(Brush().maxOpacity);
    const bool fromPress = Options().brush.fromPicture;
    return [=, this, stencil = Stencil(tip, kRayStencil)](QPoint center) {
        return RenderGlassPen(Target(), stencil, center, fromPress ? Before() : Target().picture, strength);
    };
}

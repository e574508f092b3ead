/*
 * Fixes type and mode at the press; each dab then renders with these same values.
 */
#include "ui/tools/retouch/spot_healing_tool.h"

#include "core/brush/spot_healing.h"

TipTool::DabFunction ToolSpotHealing::Prepare(const CanvasEvent&, const QImage& tip) {
    // Original wins over texture, and base colour is what remains when neither is set.
    const SpotHealing type = Options().m_bSpotHealOriginal  ? SpotHealing::Original
                             : Options().m_bSpotHealTexture ? SpotHealing::Texture
                                                            : SpotHealing::BaseColor;
    const int mode = Options().m_nSpotHealMode;
    return [=, this, stencil = Stencil(tip, kRayStencil)](QPoint center) {
        return RenderSpotHealing(Target(), stencil, center, type, mode);
    };
}

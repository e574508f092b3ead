/*
 * Each Prepare reads the options once and returns a function that renders one dab at a given
 * centre. That function owns its stencil but reaches the target through the tool, which must
 * outlive it.
 */
#include "ui/tools/retouch/toning_tools.h"

#include "core/brush/toning.h"

TipTool::DabFunction ToolDodge::Prepare(const CanvasEvent&, const QImage& tip) {
    const ToneRange range{Options().m_nDodgeRange};
    // The renderer takes the exposure as a byte, not as the option's percentage.
    const int exposure = PercentToByte(Options().m_nDodgeExposure);
    return [=, this, stencil = Stencil(tip)](QPoint center) {
        return RenderDodge(Target(), stencil, center, range, exposure);
    };
}

TipTool::DabFunction ToolBurn::Prepare(const CanvasEvent&, const QImage& tip) {
    const ToneRange range{Options().m_nBurnRange};
    const int exposure = PercentToByte(Options().m_nBurnExposure);
    return [=, this, stencil = Stencil(tip)](QPoint center) {
        return RenderBurn(Target(), stencil, center, range, exposure);
    };
}

TipTool::DabFunction ToolSponge::Prepare(const CanvasEvent&, const QImage& tip) {
    const SpongeMode mode{Options().m_nSpongeMode};
    // Unlike the exposures, the flow is passed on unconverted.
    return [this, mode, flow = Options().m_nSpongeFlow, stencil = Stencil(tip)](QPoint center) {
        return RenderSponge(Target(), stencil, center, mode, flow);
    };
}

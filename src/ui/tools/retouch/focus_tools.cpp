/*
 * Prepares the dabs of blur, sharpen and smudge. Blur and sharpen differ only in the renderer and
 * the options chosen at the press, while smudge also carries colours through the stroke.
 */
#include "ui/tools/retouch/focus_tools.h"

#include "core/brush/focus.h"

TipTool::DabFunction ToolBlurSharpen::Prepare(const CanvasEvent&, const QImage& tip) {
    const auto render = m_sharpens ? RenderSharpen : RenderBlur;
    const int strength = m_sharpens ? Options().m_nSharpenStrength : Options().m_nBlurStrength;
    const int mode = m_sharpens ? Options().m_nSharpenMode : Options().m_nBlurMode;
    return [=, this, stencil = Stencil(tip)](QPoint center) {
        return render(Target(), stencil, center, strength, mode);
    };
}

TipTool::DabFunction ToolSmudge::Prepare(const CanvasEvent& press, const QImage& tip) {
    const Stencil stencil(tip);
    // Picked up once, at the press, and kept in the mutable closure until the stroke ends.
    SmudgeColors carried = PickUpSmudge(Before(), stencil, press.layer);
    const int strength = Options().m_nSmudgeStrength, mode = Options().m_nSmudgeMode;
    return [=, this](QPoint center) mutable {
        return RenderSmudge(Target(), stencil, center, carried, strength, mode);
    };
}

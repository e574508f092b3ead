/*
 * Builds the look of the next shape from the tool options: the stored shape look is the base, the
 * fill type overrides its filling, and gradients that are still missing are made last, when the
 * final filling is known.
 */
#include "ui/vector/new_shape.h"

#include "core/base/gradient.h"
#include "core/tools/tool_options.h"

ShapeLook NextShapeLook(const ToolOptions& options) {
    ShapeLook look = options.shape;
    if (options.m_nShapeFillType == ToolOptions::ColorFill) {
        look.fill = ShapeLook::SolidFill;
        look.mode = options.m_nShapeMode;
        look.opacity = options.m_nShapeOpacity;
        look.antiAlias = options.m_bShapeAntiAlias;
    } else if (options.m_nShapeFillType == ToolOptions::GradientFill) {
        look.fill = ShapeLook::GradientFill;
    }
    ProvideGradients(look, options);
    return look;
}

void ProvideGradients(ShapeLook& look, const ToolOptions& options) {
    const auto made = [&] {
        auto gradient = std::make_shared<CGradient>();
        gradient->SetStartPeg(options.foreground, gradient->GetMethod());
        gradient->SetEndPeg(options.background, gradient->GetMethod());
        return gradient;
    };
    // Fill and outline each get a gradient object of their own, and one that is already set is
    // kept.
    if (look.fill == ShapeLook::GradientFill && !look.fillGradient) look.fillGradient = made();
    if (look.outlineSource == ShapeLook::OutlineGradient && !look.outlineGradient)
        look.outlineGradient = made();
}

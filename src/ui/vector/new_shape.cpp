#include "ui/vector/new_shape.h"

#include "core/base/gradient.h"
#include "core/tools/tool_options.h"

ShapeLook NextShapeLook(const ToolOptions& options) {
    ShapeLook look = options.shape;
    look.fill = ShapeLook::NoFill;
    TakeShapeBar(look, options);
    return look;
}

void TakeShapeBar(ShapeLook& look, const ToolOptions& options) {
    const bool coloured = options.m_nShapeFillType == ToolOptions::ColorFill;
    if (options.m_nShapeFillType != ToolOptions::Path)
        look.fill = coloured ? ShapeLook::SolidFill : ShapeLook::GradientFill;
    look.mode = coloured ? options.m_nShapeMode : 0;
    look.opacity = coloured ? options.m_nShapeOpacity : 100;
    look.antiAlias = coloured && options.m_bShapeAntiAlias;
    ProvideGradients(look, options);
}

void ProvideGradients(ShapeLook& look, const ToolOptions& options) {
    const auto made = [&] {
        auto gradient = std::make_shared<CGradient>();
        gradient->SetStartPeg(options.foreground, gradient->GetMethod());
        gradient->SetEndPeg(options.background, gradient->GetMethod());
        return gradient;
    };
    if (look.fill == ShapeLook::GradientFill && !look.fillGradient) look.fillGradient = made();
    if (look.outlineSource == ShapeLook::OutlineGradient && !look.outlineGradient)
        look.outlineGradient = made();
}

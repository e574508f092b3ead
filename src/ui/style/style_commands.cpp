#include "ui/style/style_commands.h"

#include "core/vector/text_line_manager.h"
#include "ui/canvas/layer_hints.h"
#include "ui/shell/main_frame.h"
#include "ui/style/layer_style_dialog.h"

using namespace Qt::Literals::StringLiterals;

void AddStyleCommands(CMainFrame& frame) {
    const auto opens = [&frame](int command, std::optional<StyleEffect> effect) {
        frame.Commands().Handle(
            command, [effect](const CommandContext& context) { CLayerStyleDlg::Open(context, effect); });
    };
    opens(kLayerStyle, {});
    opens(kStyleDropShadow, StyleEffect::DropShadow);
    opens(kStyleInnerShadow, StyleEffect::InnerShadow);
    opens(kStyleOuterGlow, StyleEffect::OuterGlow);
    opens(kStyleInnerGlow, StyleEffect::InnerGlow);
    opens(kStyleBevel, StyleEffect::Bevel);
    opens(kStyleSatin, StyleEffect::Satin);
    opens(kStyleColorOverlay, StyleEffect::ColorOverlay);
    opens(kStyleGradientOverlay, StyleEffect::GradientOverlay);
    opens(kStylePatternOverlay, StyleEffect::PatternOverlay);
    AddContentScaleCommands(frame);
}

bool HasSelectionToStyle(CMainFrame& frame, const CMaskBitmap& shape) {
    if (shape.IsValid()) return true;
    QString text = NeedsSelection(*frame.ActiveView());
    if (frame.ActiveDocument()->Texts().HasText())
        text += u"\n\n要给文字加样式，请先在图层类面板的“字段”页中按“转为图像”。"_s;
    frame.Tell(text);
    return false;
}

/*
 * Connects the layer style commands with the dialog, which is opened for the effect that belongs
 * to the command, or for none with the general command.
 */
#include "ui/style/style_commands.h"

#include "ui/shell/main_frame.h"
#include "ui/style/layer_style_dialog.h"

void AddStyleCommands(CMainFrame& frame) {
    // The handlers outlive this call, so they hold the effect by value and nothing of the local
    // scope.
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

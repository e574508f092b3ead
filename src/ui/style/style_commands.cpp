#include "ui/style/style_commands.h"

#include "core/vector/text_line.h"
#include "ui/shell/main_frame.h"
#include "ui/style/layer_style_dialog.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// A style for a text layer without a selection can only be meant for its characters.
void SelectCharactersOfText(CVEMODoc& document) {
    CLayerImage& layer = document.CurrentLayer();
    if (layer.kind != LayerKind::Text || layer.selection.IsValid()) return;
    document.PutBackPreviews();
    layer.selection.CombineWith(RenderedText{layer.picture, {}}.Mask({}), Combine::New);
    document.TellSelectionChanged();
}

}  // namespace

void AddStyleCommands(CMainFrame& frame) {
    const auto opens = [&frame](int command, std::optional<StyleEffect> effect) {
        frame.Commands().Handle(command, [effect](const CommandContext& context) {
            if (effect) SelectCharactersOfText(*context.document);
            CLayerStyleDlg::Open(context, effect);
        });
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

bool HasSelectionToStyle(CMainFrame& frame, const CMaskBitmap& selection) {
    if (!selection.IsValid()) frame.Tell(u"必须先建立选区"_s);
    return selection.IsValid();
}

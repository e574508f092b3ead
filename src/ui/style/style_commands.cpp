#include "ui/style/style_commands.h"

#include "ui/shell/main_frame.h"
#include "ui/style/layer_style_dialog.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// A style for a text layer without a selection can only be meant for its characters: all their ink,
// since a hairline may nowhere cover half a pixel.
void SelectCharactersOfText(CVEMODoc& document) {
    CLayerImage& layer = document.CurrentLayer();
    if (layer.kind != LayerKind::Text || layer.selection.IsValid()) return;
    document.PutBackPreviews();
    CMaskBitmap ink(layer.Bounds());
    const ConstRows rows = ReadRows(layer.picture);
    ForEachRow(ink.GetHeight(), [&](int y) {
        std::transform(rows[y], rows[y] + rows.Width(), ink.GetRow(y),
                       [](QRgb color) { return qAlpha(color) > 0 ? 255 : 0; });
    });
    layer.selection.CombineWith(ink, Combine::New);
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

/*
 * Gives the current layer another colour mode. The handlers name a mode and, for grey and duotone,
 * a function that recolours the pixels; ConvertTo adds the step's name and kind and hands over to
 * ChangeWholeLayer. That works on a copy of the picture, then writes pixels, channels and mode
 * back, records the step and tells the document.
 */
#include "ui/color/color_modes.h"

#include "core/adjust/recolor.h"
#include "core/picture/look_alike.h"
#include "ui/color/duotone_dialog.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/ask.h"
#include "ui/widgets/long_work.h"

using namespace Qt::Literals::StringLiterals;

namespace {

void ConvertTo(CMainFrame& frame, ColorMode mode, const std::function<void(QImage&)>& change = {}) {
    ChangeWholeLayer(frame, mode, InfoOf(mode).step, StepKind::ColorMode, change);
}

void OnImageModeGray(const CommandContext& context) {
    ConvertTo(context.frame, ColorMode::Gray, Desaturate);
}

void OnImageModeDuotone(const CommandContext& context) {
    CImageModeTwoToneDlg inks;
    if (!Ask(&context.frame, u"双色调选项"_s, inks)) return;
    // The mix is worked out once, when the lambda is made, so the long work carries a plain colour
    // and no reference to the dialog.
    ConvertTo(context.frame, ColorMode::Duotone,
              [color = inks.Mix()](QImage& picture) { Colorize(picture, color); });
}

// These three leave the pixels alone: they only show other channels for them.
void OnImageModeRgb(const CommandContext& context) {
    ConvertTo(context.frame, ColorMode::Rgb);
}

void OnImageModeCmyk(const CommandContext& context) {
    ConvertTo(context.frame, ColorMode::Cmyk);
}

void OnImageModeMultichannel(const CommandContext& context) {
    ConvertTo(context.frame, ColorMode::Multichannel);
}

}  // namespace

bool ChangeWholeLayer(CMainFrame& frame, ColorMode mode, const QString& step, StepKind kind,
                      const std::function<void(QImage&)>& change, const QList<int>& deleted) {
    CVEMODoc& document = *frame.ActiveDocument();
    document.PutBackPreviews();
    document.ShowComposites();
    // The copy shares its pixels with the layer until `change` writes to it. Work that does not
    // succeed therefore returns with the layer as it was.
    QImage picture = document.CurrentLayer().picture;
    if (change && !frame.Succeeded(RunLong(&frame, [&] { change(picture); }))) return false;
    document.PutBackPreviews();  // a page may have shown its own again meanwhile
    CLayerImage& layer = document.CurrentLayer();
    // Compares old with new, so it must come before the assignments below. Choosing the mode that
    // a layer already has, with the same channels and pixels alike, counts as no change if there
    // are several layers, but as a change if it is the only one. The step is recorded either way.
    const bool changed = mode != layer.mode || deleted != layer.deletedChannels ||
                         document.LayerCount() == 1 || !LookAlike(layer.picture, picture);
    layer.picture = picture;
    layer.deletedChannels = deleted;
    document.SetMode(mode);
    document.AddHistoryStep(step, kind);
    if (change) document.TellPictureChanged(document.CurrentRect());
    document.TellWorkDone(changed);
    return true;
}

void AddModeCommands(CMainFrame& frame) {
    CommandTable& commands = frame.Commands();
    commands.Handle(kModeGray, OnImageModeGray);
    commands.Handle(kModeDuotone, OnImageModeDuotone);
    commands.Handle(kModeRgb, OnImageModeRgb);
    commands.Handle(kModeCmyk, OnImageModeCmyk);
    commands.Handle(kModeMultichannel, OnImageModeMultichannel);
}

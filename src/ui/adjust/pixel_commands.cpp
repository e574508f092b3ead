#include "ui/adjust/adjust_commands.h"

#include "core/image/luminance.h"
#include "core/image/recolor.h"
#include "core/select/masked.h"
#include "ui/shell/busy.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Changes the current layer inside its selection and records the step.
CommandHandler Change(const QString& step, std::function<void(QImage&)> change) {
    return [step, change = std::move(change)](const CommandContext& context) {
        const BusyCursor busy;
        CVEMODoc& document = *context.document;
        document.PutBackPreviews();
        CLayerImage& layer = document.CurrentLayer();
        QImage picture = layer.picture;
        if (!ApplyMasked(picture, layer.selection, change)) {
            context.frame.Tell(u"内存不够，图像没有改变"_s);
            return;
        }
        layer.picture = picture;
        document.AddHistoryStep(step);
        document.TellPictureChanged(document.CurrentRect());
    };
}

}  // namespace

void AddPixelCommands(CMainFrame& frame) {
    CommandTable& commands = frame.Commands();
    commands.Handle(kAdjustDesaturate, Change(u"去色"_s, Desaturate));
    commands.Handle(kAdjustInvert, Change(u"反相"_s, Invert));
    commands.Handle(kAdjustEqualize, Change(u"色调均化"_s, [](QImage& picture) { Equalize(picture); }));
}

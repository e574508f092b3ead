#include "core/image/luminance.h"
#include "core/image/recolor.h"
#include "ui/adjust/adjust_commands.h"
#include "ui/shell/busy.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

CommandHandler ChangesLayer(const QString& step, PreviewSession::Change change, Scope scope) {
    return [=](const CommandContext& context) {
        const bool done =
            Busily([&] { return PreviewSession(*context.document).Commit(step, change, scope); });
        if (!done) context.frame.Tell(u"内存不够，图像没有改变"_s);
    };
}

void AddPixelCommands(CMainFrame& frame) {
    CommandTable& commands = frame.Commands();
    commands.Handle(kAdjustDesaturate, ChangesLayer(u"去色"_s, Desaturate));
    commands.Handle(kAdjustInvert, ChangesLayer(u"反相"_s, Invert));
    commands.Handle(kAdjustEqualize, ChangesLayer(u"色调均化"_s, [](QImage& picture) { Equalize(picture); }));
}

/*
 * Fills the command table for editing: the clipboard, fill and fade groups register their own
 * handlers, while three histogram adjustments are wired here directly as changes of the layer.
 */
#include "ui/edit/edit_commands.h"

#include "core/adjust/luminance.h"
#include "ui/canvas/layer_hints.h"
#include "ui/preview/changes_layer.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

// Cutting, pasting into, filling and stroking ask here before they go on.
bool HasSelectionOrTell(const CommandContext& context) {
    if (context.document->CurrentLayer().selection.IsValid()) return true;
    context.frame.Tell(NeedsSelection(*context.view));
    return false;
}

void AddEditCommands(CMainFrame& frame) {
    AddClipboardCommands(frame);
    AddFillCommands(frame);
    AddFadeCommand(frame);
    CommandTable& commands = frame.Commands();
    commands.Handle(kHistogramMatch, ChangesLayer(u"直方图标准化"_s, AutoContrast));
    commands.Handle(kHistogramStretch, ChangesLayer(u"直方图扩展"_s, StretchLuminance));
    commands.Handle(kHistogramEqualize, ChangesLayer(u"直方图均衡化"_s, Equalize));
}

/*
 * Connects the image commands to their handlers. Functions such as OnImageSize are handlers
 * themselves, while others, such as DuplicatesImage, are called once here and return one.
 */
#include "ui/transform/transform_commands.h"

#include "ui/shell/main_frame.h"
#include "ui/transform/image_commands.h"
#include "ui/transform/unified_adjust_dialog.h"

namespace {

// Each use builds a new dialog from the document as it then is; the two commands differ only in
// the page shown first.
CommandHandler OpensUnified(CUnifiedAdjustDlg::Page first) {
    return [first](const CommandContext& context) { CUnifiedAdjustDlg(context, first).exec(); };
}

}  // namespace

void AddTransformCommands(CMainFrame& frame) {
    CommandTable& commands = frame.Commands();
    commands.Handle(kImageUnifiedAdjust, OpensUnified(CUnifiedAdjustDlg::ColorPage));
    commands.Handle(kImageMeshWarp, OpensUnified(CUnifiedAdjustDlg::ShapePage));
    commands.Handle(kImageDuplicate, DuplicatesImage());
    commands.Handle(kImageApply, OpensApplyImage());
    commands.Handle(kImageSize, OnImageSize);
    commands.Handle(kImageQuickCrop, OnImageQuickCrop);
    commands.Handle(kImageTrim, OnImageTrim);
    commands.Handle(kImageTwoColors, OpensTwoColors());
    AddTurnCommands(commands);
}

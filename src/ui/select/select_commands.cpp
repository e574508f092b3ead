/*
 * Ties the selection commands to what they do with the current layer's selection. Change, Modify,
 * AddAlike and Transform make handlers for commands that differ in one function or one value; the
 * plain functions serve the others. Code here that writes the selection calls TellSelectionChanged
 * afterwards, so that listeners such as a live preview can follow. Where Reselect is to bring the
 * old selection back, KeepSelection comes before the change.
 */
#include "ui/select/select_commands.h"

#include "core/select/by_color.h"
#include "ui/canvas/view.h"
#include "ui/select/select_color_range_dialog.h"
#include "ui/select/select_edit_dialog.h"
#include "ui/select/select_manual_dialog.h"
#include "ui/select/select_web_dialog.h"
#include "ui/select/transform_tool.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/busy.h"
#include "ui/widgets/file_dialog_ex.h"
#include "ui/widgets/long_work.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Takes a plain function pointer, so a lambda given to it must not capture anything. The change
// runs in place, under the busy cursor.
CommandHandler Change(void (*change)(CLayerImage&)) {
    return [change](const CommandContext& context) {
        const BusyCursor busy;
        change(context.document->CurrentLayer());
        context.document->TellSelectionChanged();
    };
}

void SelectAll(CLayerImage& layer) {
    layer.KeepSelection();
    layer.selection.SelectRect(layer.Bounds(), Combine::New, layer.Bounds());
}

// The selection that is there is kept: for the next time, or because there is none to come back.
void Reselect(const CommandContext& context) {
    CLayerImage& layer = context.document->CurrentLayer();
    if (!layer.lastSelection.IsValid()) return context.frame.Tell(u"没有可以恢复的选区"_s);
    // A copy, because KeepSelection puts the present selection in its place. With A selected and B
    // kept, the first run selects B and keeps A, and the second brings A back.
    const CObjSelect last = layer.lastSelection;
    layer.KeepSelection();
    layer.selection = last;
    context.document->TellSelectionChanged();
}

CommandHandler Modify(CSelectEditDlg::Mode mode) {
    return [mode](const CommandContext& context) { CSelectEditDlg(mode, *context.view).exec(); };
}

// Adds pixels of like colour. On a large picture that takes seconds.
CommandHandler AddAlike(const QString& title, void (*add)(CObjSelect&, const QImage&)) {
    return [=](const CommandContext& context) {
        // Colours are to be compared in the layer's own pixels, not in those of a preview.
        context.document->PutBackPreviews();
        CLayerImage& layer = context.document->CurrentLayer();
        // The work writes to a copy, which reaches the layer only on success. A user who gives up
        // finds the selection as it was.
        CObjSelect selection = layer.selection;
        const QImage picture = layer.picture;
        const auto work = [&] { add(selection, picture); };
        if (!context.frame.Succeeded(RunLong(&context.frame, work, title))) return;
        layer.selection = selection;
        context.document->TellSelectionChanged();
    };
}

CommandHandler Transform(SelectionTransform::Kind kind) {
    return [kind](const CommandContext& context) { TransformTool::Start(*context.view, kind); };
}

void SelectColorRange(const CommandContext& context) {
    // Has to come before the dialog is made, because its constructor takes the layer's picture for
    // good.
    context.document->PutBackPreviews();
    CSelectColorRangeDlg(*context.view).exec();
}

void SelectManual(const CommandContext& context) {
    // Nobody here holds the dialog: show returns at once, and the dialog deletes itself when it is
    // closed.
    auto* dialog = new CSelectManualDlg(*context.view);
    dialog->show();
    dialog->activateWindow();  // a modeless one is not given the keys by itself
}

void SelectWebLines(const CommandContext& context) {
    CSelectWebDlg(*context.view).exec();
}

const QStringList& FileKinds() {
    // Built at the first call and shared by saving and loading, so that both offer the same kind
    // of file.
    static const QStringList kinds = {u"选区文件 (*.SEL)"_s};
    return kinds;
}

void SaveSelection(const CommandContext& context) {
    CFileDialogEx dialog(CFileDialogEx::Save, u"选区保存"_s, FileKinds(), &context.frame);
    if (!dialog.exec()) return;
    const CObjSelect& selection = context.document->CurrentLayer().selection;
    if (const Status status = Busily([&] { return selection.SaveToFile(dialog.Path()); }); !status)
        context.frame.Tell(status.Reason());
}

void LoadSelection(const CommandContext& context) {
    CObjSelect& selection = context.document->CurrentLayer().selection;
    CFileDialogEx dialog(CFileDialogEx::Open, u"选区读取"_s, FileKinds(), &context.frame);
    if (dialog.exec()) {
        // The file is read straight into the layer's selection, and listeners are told only when
        // that has succeeded.
        if (const Status status = Busily([&] { return selection.LoadFromFile(dialog.Path()); }); !status)
            return context.frame.Tell(status.Reason());
        context.document->TellSelectionChanged();
    } else if (!selection.IsValid()) {
        context.frame.Tell(u"没有发现选区"_s);
    }
}

}  // namespace

void RemoveSelection(CVEMODoc& document) {
    CLayerImage& layer = document.CurrentLayer();
    // Without a selection this ends before KeepSelection, so that an empty one does not take the
    // place of the one Reselect could bring back.
    if (!layer.selection.IsValid()) return;
    layer.KeepSelection();
    layer.selection.Clear();
    document.TellSelectionChanged();
}

void AddSelectCommands(CMainFrame& frame) {
    CommandTable& commands = frame.Commands();
    commands.Handle(kSelectAll, Change(SelectAll));
    commands.Handle(kSelectNone, [](const CommandContext& context) { RemoveSelection(*context.document); });
    commands.Handle(kSelectReselect, Reselect);
    // Inverting needs the size of the picture, as what lies outside the selection ends at the
    // layer's edges. KeepSelection is not called here: inverting once more leads back.
    commands.Handle(kSelectInverse,
                    Change([](CLayerImage& layer) { layer.selection.Invert(layer.picture.size()); }));
    commands.Handle(kSelectColorRange, SelectColorRange);
    commands.Handle(kSelectBorder, Modify(CSelectEditDlg::Border));
    commands.Handle(kSelectSmooth, Modify(CSelectEditDlg::Smooth));
    commands.Handle(kSelectExpand, Modify(CSelectEditDlg::Expand));
    commands.Handle(kSelectContract, Modify(CSelectEditDlg::Contract));
    commands.Handle(kSelectFeather, Modify(CSelectEditDlg::Feather));
    commands.Handle(kSelectManual, SelectManual);
    // Growing and selecting similar colours share one handler and differ in the title shown and
    // the function that adds pixels.
    commands.Handle(kSelectGrow, AddAlike(u"正在扩大选取…"_s, SelectGrow));
    commands.Handle(kSelectSimilar, AddAlike(u"正在选取同类色…"_s, SelectSimilar));
    commands.Handle(kSelectRotate, Transform(SelectionTransform::Kind::Rotate));
    commands.Handle(kSelectScale, Transform(SelectionTransform::Kind::Scale));
    commands.Handle(kSelectLineWarp, Transform(SelectionTransform::Kind::Lines));
    commands.Handle(kSelectCurveWarp, Transform(SelectionTransform::Kind::Curves));
    commands.Handle(kSelectSave, SaveSelection);
    commands.Handle(kSelectLoad, LoadSelection);
    commands.Handle(kSelectWeb, SelectWebLines);
}

/*
 * Holds the settings of two dialogs in plain structs: Rows binds the form to the fields, and Apply
 * changes a picture by the same fields. Both work with a copy of the selection taken when the
 * dialog is opened.
 */
#include "core/layer/fade.h"
#include "ui/edit/edit_commands.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/dial_row.h"
#include "ui/widgets/enable_if_read.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct CEditFadeDlg {
    explicit CEditFadeDlg(const CommandContext& context)
        : selection(context.document->CurrentLayer().selection) {}

    CObjSelect selection;
    int start = 100;
    int end = 0;
    int angle = 90;

    void Rows(BoundForm& form) {
        form.Number(u"起点不透明度"_s, start, 0, 100, u"%"_s);
        form.Number(u"终点不透明度"_s, end, 0, 100, u"%"_s);
        AddDialRow(form, u"方向"_s, angle);
    }
    void Apply(QImage& picture) const { ApplyFade(picture, selection, angle, start, end); }
};

struct CEditPasteInDlg {
    CObjSelect selection;
    QImage pasted;
    int mode = 0;
    PasteIn how;

    void Rows(BoundForm& form) {
        form.Modes(u"模式"_s, mode);
        form.Number(u"最大不透明度"_s, how.opacity, 0, 100, u"%"_s);
        form.List(u"渐隐方式"_s, how.falloff, {u"无"_s, u"从中心向外"_s, u"沿方向"_s});
        ValueRow* width = form.Number(u"渐隐宽度"_s, how.width, 1, 100, u"%"_s);
        FieldRow* dial = AddDialRow(form, u"方向"_s, how.angle);
        // Reads `how` through `this`, so the struct has to live as long as the form. The width
        // counts for both kinds of fading, the direction for one.
        form.Follow([=, this] {
            EnableIfRead(width, how.falloff != PasteIn::None, u"先选择渐隐方式"_s);
            EnableIfRead(dial, how.falloff == PasteIn::AlongAngle, u"只在沿方向渐隐时起作用"_s);
        });
    }
    void Apply(QImage& picture) const {
        // `mode` is a row of the form's list and is turned into the real mode in a copy, as Apply
        // is const.
        PasteIn chosen = how;
        chosen.mode = ModeAt(ModeList::Pixel, mode);
        ApplyPasteIn(picture, selection, pasted, chosen);
    }
};

}  // namespace

void AddFadeCommand(CMainFrame& frame) {
    frame.Commands().Handle(
        kEditFade,
        OpensDialog<CEditFadeDlg>({.title = u"渐隐"_s, .step = u"渐隐"_s, .scope = Scope::Unconfined}));
}

void OpenPasteInDialog(const CommandContext& context, const QImage& pasted) {
    const auto values = std::make_shared<CEditPasteInDlg>(
        CEditPasteInDlg{context.document->CurrentLayer().selection, pasted});
    // The form writes into the shared values. Each change handed out carries its own copy of them,
    // so later input does not alter it.
    AdjustDialog::Open(
        context, {.title = u"贴入"_s, .step = u"合并黏贴"_s, .scope = Scope::Unconfined},
        [values](BoundForm& form) { values->Rows(form); },
        [values] { return [now = *values](QImage& picture) { now.Apply(picture); }; });
}

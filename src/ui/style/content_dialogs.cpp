/*
 * Two commands that expand or shrink the content of the selection share one set of values and one
 * way of opening. Each values type offers Rows to fill the form and Apply to work on the picture,
 * and the template hands that type to the dialog. A command first makes sure that there is a
 * selection and only then opens.
 */
#include "core/style/content_scale.h"
#include "ui/edit/edit_commands.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"
#include "ui/style/style_commands.h"
#include "ui/widgets/enable_if_read.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct ContentValues {
    // The selection is taken once, when the values are made; Apply reads this member and not the
    // layer.
    explicit ContentValues(const CommandContext& context)
        : selection(context.document->CurrentLayer().selection) {}

    void ScaleRows(BoundForm& form, const QString& hardness, const QString& size) {
        form.Number(hardness, scale.hardness, 0, 100, u"%"_s);
        form.Number(size, scale.size, 0, 100, u"%"_s);
        form.Number(u"最大透明度"_s, scale.opacity, 0, 100, u"%"_s);
        form.Modes(u"像素方式"_s, scale.mode);
    }

    CMaskBitmap selection;
    ContentScale scale;
};

struct CLayerStyleShousuoDlg : ContentValues {
    using ContentValues::ContentValues;

    void Rows(BoundForm& form) { ScaleRows(form, u"过度"_s, u"缩减尺寸"_s); }
    void Apply(QImage& picture) const { ApplyShrink(picture, selection, scale); }
};

struct CLayerStyleWaiyanDlg : ContentValues {
    using ContentValues::ContentValues;

    bool whole = true;
    bool keep = false;

    void Rows(BoundForm& form) {
        ScaleRows(form, u"扩展"_s, u"大小"_s);
        form.Check(u"所有内容"_s, whole);
        FieldRow* keeps = form.Check(u"保留原图"_s, keep);
        // The function keeps `this`, so the values must stay at one address as long as the form
        // uses it.
        form.Follow([this, keeps] {
            EnableIfRead(keeps, whole, u"不勾选“所有内容”时此项不起作用：选区里面总是不变"_s);
        });
    }
    void Apply(QImage& picture) const {
        // Without `whole` the choice of `keep` does not count and the result is Edge; the
        // defaults, whole and not keep, give Whole.
        ApplyExpand(picture, selection, scale,
                    !whole ? Expansion::Edge
                    : keep ? Expansion::AroundSelection
                           : Expansion::Whole);
    }
};

template <class Values>
CommandHandler OpensForSelection(const QString& name) {
    const CommandHandler open =
        OpensDialog<Values>({.title = name, .step = name, .scope = Scope::Unconfined});
    return [open](const CommandContext& context) {
        if (HasSelectionOrTell(context)) open(context);
    };
}

}  // namespace

void AddContentScaleCommands(CMainFrame& frame) {
    frame.Commands().Handle(kContentExpand, OpensForSelection<CLayerStyleWaiyanDlg>(u"选区内容外延"_s));
    frame.Commands().Handle(kContentContract, OpensForSelection<CLayerStyleShousuoDlg>(u"选区内容收缩"_s));
}

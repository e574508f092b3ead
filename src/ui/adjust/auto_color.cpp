/*
 * Offers automatic colour correction as three immediate commands and one options dialog, joined by
 * a settings file. The dialog writes the file when it is accepted, and each immediate command
 * reads it at every run, replacing only the method. All four work on the whole picture and not on
 * the selection.
 */
#include "core/adjust/auto_color.h"
#include "core/base/folders.h"
#include "ui/adjust/adjust_commands.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/preview/changes_layer.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

namespace {

QString OptionsPath() {
    return UserPath(u"colorgradpad.ini"_s);
}

// The options are the base class, so the rows change them directly and Apply can hand over the
// whole object.
struct CImageColorStepAutoDlg : AutoColorOptions {
    // Copied when the dialog opens, so that later changes to the layer's picture don't reach it.
    QImage original;

    explicit CImageColorStepAutoDlg(const CommandContext& context)
        : AutoColorOptions(LoadSettings(OptionsPath())), original(context.document->CurrentLayer().picture) {}

    void Rows(BoundForm& form) {
        form.Heading(u"算法选择"_s);
        form.List(u"算法"_s, method, {u"增强单色对比"_s, u"增强所有颜色对比"_s, u"查找深色和浅色"_s});
        form.Check(u"对齐中性中间调"_s, alignMidtones);
        form.Heading(u"目标颜色和剪切"_s);
        form.Color(u"阴影"_s, shadowTarget);
        form.Number(u"修剪"_s, shadowClip, 0, 100, u"%"_s);
        form.Color(u"中间调"_s, midtone);
        form.Color(u"高亮"_s, highlightTarget);
        form.Number(u"修剪"_s, highlightClip, 0, 100, u"%"_s);
    }

    void Apply(QImage& picture) const { AutoColorCorrect(picture, *this); }

    void Accepted(const CommandContext& context) {
        // Measured on the picture as it was at opening, and before the settings are written.
        FindExtremes(original);
        context.frame.Succeeded(SaveSettings(OptionsPath()));
    }
};

// The whole layer is measured, whatever is selected.
CommandHandler Corrects(const QString& step, AutoColorOptions::Method method) {
    return [=](const CommandContext& context) {
        // Loaded when the command runs and not when it is registered, so options accepted in the
        // dialog count from the next use on.
        AutoColorOptions options = AutoColorOptions::LoadSettings(OptionsPath());
        options.method = method;
        // The options are captured by value, since they are a local of this handler.
        ChangeLayer(
            context, step, [options](QImage& picture) { AutoColorCorrect(picture, options); },
            Scope::WholePicture);
    };
}

}  // namespace

void AddAutoColor(CMainFrame& frame) {
    CommandTable& commands = frame.Commands();
    commands.Handle(kAutoLevels, Corrects(u"自动色阶"_s, AutoColorOptions::kDarkAndLight));
    commands.Handle(kAutoContrast, Corrects(u"自动对比度调整"_s, AutoColorOptions::kAllAlike));
    commands.Handle(kAutoColor, Corrects(u"自动颜色"_s, AutoColorOptions::kStrongestChannel));
    commands.Handle(kAutoOptions, OpensDialog<CImageColorStepAutoDlg>({.title = u"自动颜色校正选项"_s,
                                                                       .step = u"自动项设置"_s,
                                                                       .modeless = true,
                                                                       .scope = Scope::WholePicture}));
}

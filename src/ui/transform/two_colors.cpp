/*
 * Offers the two-colour composition as an adjustment dialog built by OpensDialog. The struct is
 * itself the TwoColorOptions, so what its rows write is what Apply passes on.
 */
#include "core/effect/two_colors.h"

#include "ui/canvas/tool_settings.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"
#include "ui/transform/image_commands.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct CShuangSeGouTuDlg : TwoColorOptions {
    // The colours come from the tool settings as the dialog opens; no row changes them afterwards.
    explicit CShuangSeGouTuDlg(const CommandContext& context) {
        foreground = context.frame.Tools().options.foreground;
        background = context.frame.Tools().options.background;
    }
    void Rows(BoundForm& form) {
        form.Number(u"变色均数"_s, step, 1, 10);
        form.Modes(u"像素模式"_s, modeRow);
        form.Number(u"不透明度"_s, opacity, 0, 100, u"%"_s);
    }
    void Apply(QImage& picture) const { ComposeTwoColors(picture, *this); }
};

}  // namespace

CommandHandler OpensTwoColors() {
    return OpensDialog<CShuangSeGouTuDlg>(
        {.title = u"前景色与背景色构图"_s, .step = u"前景色与背景色构图"_s});
}

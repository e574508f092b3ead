/*
 * Offers a modeless dialog that collects the options for MatchColor. The struct is itself the
 * options object, so the rows and buttons write straight into what Apply passes on. The target
 * title and the picture box are there for display.
 */
#include "core/adjust/match_color.h"
#include <QLabel>
#include <QPushButton>
#include "ui/adjust/adjust_commands.h"
#include "ui/canvas/tool_settings.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/button_rows.h"
#include "ui/widgets/color_board.h"
#include "ui/widgets/enable_if_read.h"
#include "ui/widgets/picture_file_row.h"
#include "ui/widgets/picture_view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QSize kSourceBox(200, 130);

struct CImageMatchColorDlg : MatchColorOptions {
    QString target;

    explicit CImageMatchColorDlg(const CommandContext& context) : target(context.document->Title()) {
        // The tint starts as the foreground colour of the tools.
        tint = context.frame.Tools().options.foreground;
    }

    void Rows(BoundForm& form) {
        form.Heading(u"目标图像"_s);
        auto* title = new QLabel(target);
        // Plain text keeps a title that looks like markup from being read as such.
        title->setTextFormat(Qt::PlainText);
        // With an ignored width hint, a long title doesn't widen the dialog.
        title->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
        form.Add(u"目标"_s, title);
        form.Heading(u"图像选项"_s);
        form.Number(u"亮度"_s, luminance, -100, 100);
        form.Number(u"色彩强度"_s, intensity, -100, 100);
        form.Check(u"颜色中和"_s, neutralize);
        ValueRow* fadeRow = form.Number(u"中和色浓度"_s, fade, 0, 100);
        form.Follow([=, this] { EnableIfRead(fadeRow, neutralize, u"只在“颜色中和”时起作用"_s); });
        SourceRows(form);
    }

    // The box shows the picture or the colour, whichever was chosen last.
    void SourceRows(BoundForm& form) {
        auto* box = new PictureView;
        box->setFixedSize(kSourceBox);
        // Captures the box by value, because the colour button's handler keeps a copy of this
        // lambda after SourceRows has returned. The alpha bits are set only for the box; the tint
        // itself stays unchanged.
        const auto showTint = [this, box] {
            box->SetPicture(NewPicture(kSourceBox.width(), kSourceBox.height(), tint | 0xff000000));
        };
        showTint();
        QPushButton* file = NewButton(u"来源于文件......"_s, [this, box, &form] {
            const QImage chosen = AskForPicture(form.window());
            // Without a picture, the earlier source and the box stay as they were and no change is
            // told.
            if (chosen.isNull()) return;
            source = chosen;
            box->SetPicture(source);
            form.TellChanged();
        });
        QPushButton* color = NewButton(u"来源于颜色......"_s, [this, showTint, &form] {
            // If no colour comes back the old tint is kept, and the box turns to it all the same.
            tint = CColorBoardDlg::Ask(form.window(), tint).value_or(tint);
            showTint();
            form.TellChanged();
        });
        form.Heading(u"源图像"_s);
        AddSideBySide(form, QString(), {file, color});
        AddSideBySide(form, QString(), {box});
        form.Follow([=, this] { EnableIfRead(color, neutralize, u"只在“颜色中和”时起作用"_s); });
    }

    void Apply(QImage& picture) const { MatchColor(picture, *this); }
};

}  // namespace

void AddMatchColor(CMainFrame& frame) {
    frame.Commands().Handle(
        kAdjustMatchColor,
        OpensDialog<CImageMatchColorDlg>({.title = u"匹配颜色"_s, .step = u"匹配颜色"_s, .modeless = true}));
}

/*
 * Registers two dialogs that shift the inks within a chosen colour range. Both structs are
 * themselves an InkShift and share their rows, so the controls fill the very object that Apply
 * passes on. They differ in the lower limit of the inks and in the function that does the work.
 */
#include "core/adjust/selective_color.h"
#include "ui/adjust/adjust_commands.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/button_rows.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The least value applies to all four inks: 0 allows only additions, -100 also lets ink be taken
// away.
void InkRows(BoundForm& form, InkShift& shift, int least) {
    form.List(
        u"颜色"_s, shift.range,
        {u"红色"_s, u"绿色"_s, u"蓝色"_s, u"青色"_s, u"洋红"_s, u"黄色"_s, u"白色"_s, u"黑色"_s, u"中灰"_s});
    form.Number(u"青色"_s, shift.cyan, least, 100);
    form.Number(u"洋红"_s, shift.magenta, least, 100);
    form.Number(u"黄色"_s, shift.yellow, least, 100);
    form.Number(u"黑色"_s, shift.black, least, 100);
    AddChoices(form, u"方法"_s, shift.method, {u"相对"_s, u"绝对"_s});
}

struct CImageOptionColorDlg : InkShift {
    void Rows(BoundForm& form) { InkRows(form, *this, 0); }
    void Apply(QImage& picture) const { AdjustColor(picture, *this); }
};

struct CImageRealOptionDlg : InkShift {
    void Rows(BoundForm& form) { InkRows(form, *this, -100); }
    void Apply(QImage& picture) const { SelectiveColor(picture, *this); }
};

}  // namespace

void AddSelectiveColor(CMainFrame& frame) {
    frame.Commands().Handle(
        kAdjustColor, OpensDialog<CImageOptionColorDlg>({.title = u"调整颜色"_s, .step = u"调整颜色"_s}));
    frame.Commands().Handle(kAdjustSelectiveColor, OpensDialog<CImageRealOptionDlg>(
                                                       {.title = u"可选颜色"_s, .step = u"可选颜色"_s}));
}

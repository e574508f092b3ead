/*
 * Shows two values around zero and applies them around 100, previewing and applying through the
 * same Apply function of the dialog.
 */
#include "core/adjust/tone.h"
#include "ui/adjust/adjust_commands.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct CImageBrightDlg {
    int brightness = 0;
    int contrast = 0;

    void Rows(BoundForm& form) {
        form.Number(u"亮度"_s, brightness, -100, 100);
        form.Number(u"对比度"_s, contrast, -100, 100);
    }
    void Apply(QImage& picture) const {
        // The rows' -100 to 100 become 0 to 200: a brightness of -30 is passed as 70, and an
        // untouched row as 100.
        ApplyToneAdjustments(picture, {.brightness = 100 + brightness, .contrast = 100 + contrast});
    }
};

}  // namespace

void AddBrightnessContrast(CMainFrame& frame) {
    frame.Commands().Handle(kAdjustBrightness, OpensDialog<CImageBrightDlg>(
                                                   {.title = u"亮度和对比度"_s, .step = u"亮度/对比度"_s}));
}

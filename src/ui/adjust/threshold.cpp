/*
 * Connects the threshold command to a dialog with one level, which Apply hands to Threshold.
 */
#include "core/adjust/recolor.h"
#include "ui/adjust/adjust_commands.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct CImageThroholdDlg {
    int level = 128;

    // The row keeps the level between 2 and 255; Apply passes it on unchecked.
    void Rows(BoundForm& form) { form.Number(u"阈值"_s, level, 2, 255); }
    void Apply(QImage& picture) const { Threshold(picture, level); }
};

}  // namespace

void AddThreshold(CMainFrame& frame) {
    frame.Commands().Handle(
        kAdjustThreshold,
        OpensDialog<CImageThroholdDlg>({.title = u"阈值"_s, .step = u"阈值"_s, .onThumbnail = true}));
}

/*
 * Connects the posterize command to a dialog with one number, which Apply hands to Posterize.
 */
#include "core/adjust/recolor.h"
#include "ui/adjust/adjust_commands.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct CImageSedivDlg {
    int levels = 4;

    // The row keeps the count between 2 and 255; Apply doesn't check it again.
    void Rows(BoundForm& form) { form.Number(u"色阶数"_s, levels, 2, 255); }
    void Apply(QImage& picture) const { Posterize(picture, levels); }
};

}  // namespace

void AddPosterize(CMainFrame& frame) {
    frame.Commands().Handle(
        kAdjustPosterize,
        OpensDialog<CImageSedivDlg>({.title = u"色调分离"_s, .step = u"色调分离"_s, .onThumbnail = true}));
}

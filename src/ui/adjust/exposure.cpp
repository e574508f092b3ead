/*
 * Binds exposure, offset and gamma to rows and lets three eyedroppers pick tone points from the
 * canvas. Picked points take over from some of the numbers, so after each refresh the rows that no
 * longer count are greyed.
 */
#include "core/adjust/exposure.h"
#include "ui/adjust/adjust_commands.h"
#include "ui/adjust/point_buttons.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/enable_if_read.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The options are the base class, so rows and eyedroppers fill the very object that Apply passes
// on.
struct CImageExploreDlg : ExposureOptions {
    CanvasPicker picker;

    explicit CImageExploreDlg(const CommandContext& context) : picker(*context.view) {
        picked = NothingPicked(context.document->CurrentLayer().WholePicture());
    }

    void Rows(BoundForm& form) {
        form.Number(u"曝光度"_s, exposure, -20, 20, 1);
        ValueRow* offsetRow = form.Number(u"位移"_s, offset, -0.5, 0.5, 2);
        ValueRow* gammaRow = form.Number(u"灰度系数"_s, gamma, 0.01, 0.999, 3);
        AddEyedroppers(form, picker, [this](TonePoint point, QRgb color) {
            (point == kBlackPoint ? picked.black : point == kGreyPoint ? picked.grey : picked.white) = color;
        });
        form.Follow([=, this] {
            // Offset counts until both ends are picked: with black alone it stays enabled, with
            // black and white it is greyed.
            EnableIfRead(offsetRow, !picked.black || !picked.white, u"点取黑场和白场之后，位移不起作用"_s);
            // The grey point alone decides about gamma, whatever the other two are.
            EnableIfRead(gammaRow, !picked.grey, u"点取灰场之后，灰度系数不起作用"_s);
        });
    }

    void Apply(QImage& picture) const { ApplyExposure(picture, *this); }
};

}  // namespace

void AddExposure(CMainFrame& frame) {
    frame.Commands().Handle(
        kAdjustExposure,
        OpensDialog<CImageExploreDlg>({.title = u"曝光度"_s, .step = u"曝光度"_s, .modeless = true}));
}

/*
 * Offers a dialog that brightens the dark parts of a picture and darkens the light ones, followed
 * by rows for brightness, midtone contrast and clipping. The rows work on whole per cent values,
 * and Apply converts them to the thresholds and fractions that ShadowHighlight takes.
 */
#include "core/adjust/shadow_highlight.h"

#include "ui/adjust/adjust_commands.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// All values are per cent.
struct CImageShadeDlg {
    int m_nBrightenAmount = 50;
    int m_nBrightenWidth = 50;
    int m_nDarkenAmount = 50;
    int m_nDarkenWidth = 50;
    // Brightness and contrast start in the middle of their 0 to 200 rows.
    int m_nBrightness = 100;
    int m_nMidtoneContrast = 100;
    int m_nClipWhite = 3;
    int m_nClipBlack = 3;

    void Rows(BoundForm& form) {
        const QString percent = u"%"_s;
        form.Heading(u"高亮（提亮暗处）"_s);
        form.Number(u"数量"_s, m_nBrightenAmount, 0, 100, percent);
        form.Number(u"色调宽度"_s, m_nBrightenWidth, 0, 100, percent);
        form.Heading(u"阴影（压暗亮处）"_s);
        form.Number(u"数量"_s, m_nDarkenAmount, 0, 100, percent);
        form.Number(u"色调宽度"_s, m_nDarkenWidth, 0, 100, percent);
        form.Heading(u"调整"_s);
        form.Number(u"亮度"_s, m_nBrightness, 0, 200, percent);
        form.Number(u"中间调对比度"_s, m_nMidtoneContrast, 0, 200, percent);
        form.Number(u"裁剪白色"_s, m_nClipWhite, 0, 100, percent);
        form.Number(u"裁剪黑色"_s, m_nClipBlack, 0, 100, percent);
    }

    void Apply(QImage& picture) const {
        // The brighten fields feed the shadow options and the darken fields the highlight ones.
        // The darken width is turned round, because a wider range of light tones begins at a lower
        // threshold: 30 gives 70. Clipping goes in as a fraction, so 3 becomes 0.03.
        ShadowHighlight(picture, {.shadowAmount = m_nBrightenAmount,
                                  .shadowThreshold = m_nBrightenWidth,
                                  .highlightAmount = m_nDarkenAmount,
                                  .highlightThreshold = 100 - m_nDarkenWidth,
                                  .brightness = m_nBrightness,
                                  .contrast = m_nMidtoneContrast,
                                  .shadowBlack = m_nClipBlack / 100.0,
                                  .highlightWhite = m_nClipWhite / 100.0});
    }
};

}  // namespace

void AddShadowHighlight(CMainFrame& frame) {
    frame.Commands().Handle(kAdjustShadowHighlight,
                            OpensDialog<CImageShadeDlg>({.title = u"阴影/高光"_s, .step = u"阴影高光"_s}));
}

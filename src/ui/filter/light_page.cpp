/*
 * Builds the light page, with rows for the tone values and two buttons that lead to companion
 * windows. The page object carries the filter's values plus a pointer to the frame, which Rows and
 * Reset need. Resetting reaches beyond the page, because the light dialog keeps components of its
 * own.
 */
#include <QPushButton>

#include "core/filter/light/light_filter.h"
#include "ui/filter/filter_pages.h"
#include "ui/filter/filter_rows.h"
#include "ui/light/light_dialog.h"
#include "ui/preview/adjust_page.h"
#include "ui/shell/command_id.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/button_rows.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The buttons of the two windows that go with the page.
void AddCompanions(BoundForm& form, CMainFrame& frame) {
    auto *lights = new QPushButton(u"制造光源"_s), *curves = new QPushButton(u"曲线调整"_s);
    QObject::connect(lights, &QPushButton::clicked, &frame, [&frame] { OpenLightDialog(frame); });
    // Triggers the same action as the curves command, so the button and the command cannot drift
    // apart.
    QObject::connect(curves, &QPushButton::clicked, frame.Commands().Action(kAdjustCurves),
                     &QAction::trigger);
    AddSideBySide(form, QString(), {lights, curves});
}

struct CRProperty_Filter_Flat_Light : LightFilter {
    // Must be set before Rows runs, as it is dereferenced there. It is the one member that Reset
    // carries over.
    CMainFrame* frame;

    void Rows(BoundForm& form) {
        GroupedList(form, u"光值范围"_s, range, LabelsOf(LightRanges()));
        form.Number(u"灰度系数"_s, GammaValue, 1, 200, u"%"_s);
        form.Number(u"高亮区"_s, HighlightValue, 0, 200, u"%"_s);
        form.Number(u"阴影区"_s, ShadowValue, 0, 200, u"%"_s);
        form.Number(u"饱和度"_s, SaturationValue, 0, 200, u"%"_s);
        form.Number(u"对比度"_s, ContrastValue, 0, 200, u"%"_s);
        form.Gap();
        AddCompanions(form, *frame);
    }

    void Apply(QImage& picture) const { ApplyLightEffect(picture, *this); }

    // Gives the values their defaults and keeps the frame, then clears the components in the light
    // dialog too.
    void Reset() {
        *this = {{}, frame};
        CLightBuildDlg::Of(*frame).ClearComponents();
    }
};

}  // namespace

// Light falls on the whole layer, whatever is selected.
QWidget* NewLightPage(CMainFrame& frame) {
    // The braces fill the filter part with defaults and then set the frame.
    return NewAdjustPage(frame, u"亮源特效"_s, Scope::Unconfined, CRProperty_Filter_Flat_Light{{}, &frame});
}

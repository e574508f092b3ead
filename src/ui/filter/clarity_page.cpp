/*
 * Builds the clarity page, where the page object is the filter's own set of values and the form
 * rows are bound to its fields. A change in a row therefore reaches ApplyClarity through Apply
 * without a copying step. Rules given to Follow and GreyUnless decide which rows are shown or grey
 * for the chosen modes. The two directions share one helper, and the horizontal one gets an extra
 * rule for its span.
 */
#include "core/filter/clarity/clarity_filter.h"
#include "ui/filter/filter_pages.h"
#include "ui/filter/filter_rows.h"
#include "ui/preview/adjust_page.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// A direction shows the values that its mode has. Returns the row of the span.
QWidget* GroupRows(BoundForm& form, const QString& title, ClarityGroup& group) {
    form.Heading(title);
    GroupedList(form, u"方式"_s, group.mode, LabelsOf(ClarityModes()));
    QWidget* degree = form.Number(u"程度"_s, group.degree, 10, 200, u"%"_s);
    QWidget* span = form.Number(u"跨度"_s, group.span, 10, 200, u"%"_s);
    QWidget* range = form.Number(u"范围"_s, group.range, 10, 200, u"%"_s);
    // The values of a mode are compared as rising levels, so a mode at kSpan shows degree and span
    // and hides range. `group` is held by reference and has to live as long as the form.
    form.Follow([=, &group] {
        const ClarityMode::Values values = ClarityModes()[group.mode].values;
        degree->setVisible(values >= ClarityMode::kDegree);
        span->setVisible(values >= ClarityMode::kSpan);
        range->setVisible(values >= ClarityMode::kRange);
    });
    return span;
}

struct CClarityPage : ClarityFilter {
    CClarityPage() { random = NewChance(); }

    bool Sharpens() const { return horizontal.mode == kClaritySharpen || vertical.mode == kClaritySharpen; }

    void Rows(BoundForm& form) {
        QWidget* span = GroupRows(form, u"横向"_s, horizontal);
        const auto weathers = [this] { return horizontal.mode == kClarityWeathering; };
        // Must be registered after the rule in GroupRows, because it reads the visibility that
        // rule has just set. In the other order the span would be hidden again under weathering.
        form.Follow([=] { span->setVisible(!span->isHidden() || weathers()); });
        // Under weathering the span thus stays in view but grey.
        GreyUnless(form, span, [=] { return !weathers(); });
        GroupRows(form, u"竖向"_s, vertical);

        form.Gap();
        GroupedList(form, u"轮廓"_s, contour.operation, LabelsOf(ToneOperations()));
        GreyUnless(form, form.Number(u"轮廓透明度"_s, contour.opacity, 0, 100, u"%"_s),
                   [this] { return Sharpens() || contour.operation > 0; });
        GroupedList(form, u"色面"_s, surface.operation, LabelsOf(ToneOperations()));
        // A contour operation is enough to make this opacity count, even with surface.operation at
        // 0.
        GreyUnless(form, form.Number(u"色面透明度"_s, surface.opacity, 0, 100, u"%"_s),
                   [this] { return Sharpens() || contour.operation > 0 || surface.operation > 0; });
    }

    void Apply(QImage& picture) const { ApplyClarity(picture, *this); }
    // The empty braces run the constructor, so a reset also draws a new random.
    void Reset() { *this = {}; }
};

}  // namespace

QWidget* NewClarityPage(CMainFrame& frame) {
    return NewAdjustPage<CClarityPage>(frame, u"清晰度特效"_s, Scope::SelectionBox);
}

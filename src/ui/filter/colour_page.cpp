/*
 * Builds the colour page, whose object holds the filter's values and is what Apply hands to
 * ApplyColourEffect. Percent rows edit the numbers, while curves are shaped in a modal dialog and
 * stored when it is accepted. The table entry of the chosen effect decides which of the swatch and
 * gradient controls are grey.
 */
#include <QLayout>
#include <QToolButton>

#include "ui/filter/colour_curve_dialog.h"
#include "ui/filter/filter_pages.h"
#include "ui/filter/filter_rows.h"
#include "ui/preview/adjust_page.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Ends a row with the button that shapes its curve. It stays down while the curve is not straight.
QWidget* AddCurveButton(BoundForm& form, FieldRow* row, const QString& title, FilterCurve& curve) {
    auto* button = new QToolButton;
    button->setText(u"曲线"_s);
    button->setCheckable(true);
    row->layout()->addWidget(button);
    // The click has already toggled the checkable button, so Refresh first puts it back to what
    // the curve says. If the dialog is then cancelled, nothing is left to undo.
    QObject::connect(button, &QToolButton::clicked, &form, [&form, &curve, title] {
        form.Refresh();
        CRProperty_Filter_Flat_HCurve dialog(title, form.window());
        if (dialog.exec() != QDialog::Accepted) return;
        // The dialog starts straight, so accepting it untouched empties a curve that was set
        // before.
        curve = dialog.CurveTrace();
        form.TellChanged();
    });
    form.Follow([button, &curve] { button->setChecked(!curve.empty()); });
    return button;
}

struct CRProperty_Filter_Flat_HSV : ColourFilter {
    // Which entries the two lists of stages show as chosen. It belongs to the rows and not to the
    // filter, but the form keeps a reference to it.
    EffectListRows stages;

    // `effect` is used as an index unchecked, so it must stay a row of ColourEffects().
    const ColourEffect& Effect() const { return ColourEffects()[effect]; }

    void Rows(BoundForm& form) {
        // The limit is 100 unless given; the contrast difference goes up to 200.
        const auto percent = [&](const QString& label, int& value, int most = 100) {
            return form.Number(label, value, 0, most, u"%"_s);
        };
        AddCurveButton(form, percent(u"色相完满度"_s, HueFullness), u"色相曲线"_s, HueCurve);
        AddCurveButton(form, percent(u"饱和完满度"_s, SaturationFullness), u"饱和度曲线"_s, SaturationCurve);
        AddCurveButton(form, percent(u"亮度完满度"_s, ValueFullness), u"亮度曲线"_s, ValueCurve);
        percent(u"对比度差异"_s, ContrastDifference, 200);

        form.Gap();
        FieldRow* effects = GroupedList(form, u"效果"_s, effect, LabelsOf(ColourEffects()));
        GreyUnless(form, AddCurveButton(form, effects, u"渐变曲线"_s, GradientCurve),
                   [this] { return Effect().readsCurve; });
        GreyUnless(form, percent(u"力度:"_s, EffectStrength), [this] { return effect > 0; });
        // With an effect whose swatch is ForMono, the colour can be picked only while the mono box
        // is ticked. With Always the box makes no difference to it.
        GreyUnless(form, form.Color(u"配色"_s, SwatchColour), [this] {
            return Effect().swatch == SwatchUse::Always || (Effect().swatch == SwatchUse::ForMono && mono);
        });
        GreyUnless(form, form.Check(u"配色为单色"_s, mono),
                   [this] { return Effect().swatch != SwatchUse::Never; });

        form.Gap();
        AddEffectList(form, u"描绘方式"_s, LabelsOf(ColourStages()), StageList, stages);
        // The amount has no use until at least one stage has been added.
        GreyUnless(form, percent(u"描绘程度"_s, StageAmount), [this] { return !StageList.empty(); });
    }

    void Apply(QImage& picture) const { ApplyColourEffect(picture, *this); }
};

}  // namespace

QWidget* NewColourPage(CMainFrame& frame) {
    return NewAdjustPage<CRProperty_Filter_Flat_HSV>(frame, u"色彩特效"_s, Scope::SelectionBox);
}

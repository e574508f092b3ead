/*
 * Builds the displacement page, on which several effects are collected in a list and applied
 * together. The entry selected in that list decides which parameter rows are visible, while the
 * effects present in it decide what is grey. A mask picture can be loaded through a check box that
 * mirrors whether MaskImage is set.
 */
#include <QCheckBox>

#include "core/filter/displace/displace_filter.h"
#include "ui/filter/filter_pages.h"
#include "ui/filter/filter_rows.h"
#include "ui/preview/adjust_page.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/picture_file_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct CDisplacePage : DisplaceFilter {
    explicit CDisplacePage(CMainFrame& frame) : frame(&frame) { random = NewChance(); }

    CMainFrame* frame;
    EffectListRows effects;

    void Rows(BoundForm& form) {
        AddEffectList(form, u"选项"_s, LabelsOf(DisplaceEffects()), EffectList, effects);
        ParameterRows(form);
        form.Gap();
        form.Modes(u"像素"_s, mode, ModeList::PixelShort);
        MaskRow(form);
    }

    // Those of the entry that is selected are shown.
    void ParameterRows(BoundForm& form) {
        // Rows for the parameters of all effects are made once and then shown or hidden. With
        // EffectList {3, 1} and selected 1, the rows of effect 1 are visible; with selected -1
        // none are.
        for (int effect = 0; effect < std::ssize(DisplaceEffects()); ++effect) {
            for (const DisplaceEffect::Parameter& parameter : DisplaceEffects()[effect].parameters) {
                QWidget* row = form.Number(parameter.label, this->*parameter.value, parameter.least, 100);
                form.Follow([=, this] {
                    row->setVisible(effects.selected >= 0 && EffectList[effects.selected] == effect);
                });
                // Once kFlame is listed, the parameters of the other effects turn grey.
                GreyUnless(form, row, [=, this] { return effect == kFlame || !Lists(kFlame); });
            }
        }
    }

    void MaskRow(BoundForm& form) {
        auto* box = new QCheckBox(u"轮廓合并的掩膜选择"_s);
        form.Add(QString(), box);
        // clicked comes from the user and not from setChecked, so the rule below that ticks the
        // box does not ask for a picture again.
        QObject::connect(box, &QCheckBox::clicked, &form, [this, &form](bool on) {
            MaskImage = on ? AskForPicture(frame, u"装载掩膜图像失败"_s) : QImage();
            // No picture was loaded, and there was none before since the box was unticked. Refresh
            // takes the tick away, and no change is reported.
            if (on && MaskImage.isNull()) return form.Refresh();
            form.TellChanged();
        });
        form.Follow([=, this] { box->setChecked(!MaskImage.isNull()); });
        GreyUnless(form, box, [this] { return (Lists(kMerge) || Lists(kWarp)) && !Lists(kFlame); });
    }

    void Apply(QImage& picture) const { ApplyDisplaceEffects(picture, *this); }

    // The values of the effects stay.
    void Reset() {
        // The list and `effects` have to be cleared together, because `selected` is an index into
        // the list and would otherwise point past its end.
        EffectList.clear();
        effects = {};
        mode = 0;
        MaskImage = {};
        random = NewChance();
    }
};

}  // namespace

QWidget* NewDisplacePage(CMainFrame& frame) {
    return NewAdjustPage(frame, u"置换特效"_s, Scope::SelectionBox, CDisplacePage(frame));
}

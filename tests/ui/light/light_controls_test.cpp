/*
 * Checks the light controls from two sides. The first test builds the form of each light kind on
 * its own, turns every control it has and compares the bound settings with a copy kept by hand.
 * The second drives the whole dialog over a picture and keeps a composition of its own that takes
 * the same changes; after each change the tried preview must equal a rendering of that
 * composition.
 */
#include "core/light/lights.h"
#include "ui/control_turns.h"
#include "ui/light/light_dialog.h"
#include "ui/light/light_form.h"
#include "ui/widgets/picture_view.h"

using namespace Qt::Literals::StringLiterals;

// What each setting does to its light is tested downstairs, by the same labels.
TEST(LightControls, EachReachesTheSettingOfItsLabelOrIsGrey) {
    for (const LightKind& kind : LightKinds()) {
        SCOPED_TRACE(kind.name.toStdString());
        // The form writes into bound, while mine changes only in turn below. Comparing all three
        // arrays after each turn also catches a control that writes into a neighbour's setting.
        LightComponentSettings bound = kind.StartSettings(), mine = bound;
        const std::unique_ptr<QWidget> form(NewLightForm(kind, bound));
        const auto turn = [&](const auto& setting, const Setting& value, auto& variable, auto meant) {
            // Worked out anew at each call, because the flags turned at the end of the first round
            // decide which controls are enabled in the second.
            const bool read =
                setting.use == LightUse::Always || (setting.use == LightUse::WithSecondFlag && mine.flags[1]);
            // A failed ASSERT returns from this lambda only, so the remaining settings are still
            // tried.
            ASSERT_TRUE(ControlOf(*form, setting.label)) << setting.label.toStdString();
            EXPECT_EQ(ControlOf(*form, setting.label)->isEnabled(), read) << setting.label.toStdString();
            if (!read) return;
            Set(*form, setting.label, value);
            variable = meant;
            EXPECT_EQ(std::tie(bound.rows, bound.flags, bound.colors),
                      std::tie(mine.rows, mine.flags, mine.colors))
                << setting.label.toStdString();
        };
        // The second round has the boxes the other way, and goes to the other end of the sliders.
        for (const int number : {kLeastSetting, kFullSetting}) {
            const QRgb color = qRgb(number, 99, 9);
            for (size_t i = 0; i < kind.rows.size(); ++i) turn(kind.rows[i], number, mine.rows[i], number);
            for (size_t i = 0; i < kind.colors.size(); ++i)
                turn(kind.colors[i], QColor(color), mine.colors[i], color);
            // Flags go last, so the rows and colors of a round all meet the same flags. Both
            // negations are taken before the call, so the assignment inside turn cannot disturb
            // them.
            for (size_t i = 0; i < kind.flags.size(); ++i)
                turn(kind.flags[i], !mine.flags[i], mine.flags[i], !mine.flags[i]);
        }
    }
}

// With lights that use no chance, since each try draws another.
TEST(LightControls, TheListsLeadToTheLightOfTheirName) {
    const QImage picture = Patchwork(120, 90);
    Program program;
    program.Add(picture);
    OpenLightDialog(program.frame);
    CLightBuildDlg& dialog = CLightBuildDlg::Of(program.frame);
    auto* preview = dialog.findChild<PictureView*>();
    const auto lists = dialog.findChildren<QComboBox*>();
    // The two lists are told apart only by their order among the dialog's children.
    QComboBox *offered = lists[0], *added = lists[1];

    LightComposition mine;
    // The one component of a composition made of that light alone is also the index of its
    // settings.
    const auto rowOf = [](const QString& name) { return Only(name).components.front(); };
    // Qt emits activated only for a choice by the user, not for setCurrentIndex, so the signal is
    // sent by hand.
    const auto choose = [](QComboBox* list, const QString& name) {
        list->setCurrentIndex(list->findText(name));
        emit list->activated(list->currentIndex());
    };
    const auto adds = [&](const QString& name) {
        const auto hand = [=](QWidget& dialog) {
            choose(offered, name);
            ClickOn(dialog, u"+添加"_s);
        };
        return Turn(name, hand, [&mine, name] { Add(mine, name); });
    };
    // The halo was added after the stripe and has the rows by then, so the stripe must be picked
    // among the added lights first.
    const auto dimsStripe = [&](QWidget& dialog) {
        choose(added, u"带状"_s);
        Set(dialog, u"亮度"_s, 50);
    };
    // The half steps aim at the middle of pixel (80, 30), so a little rounding on the way to the
    // widget does not hit its neighbour.
    const auto moves = [&](QWidget&) { hand::Click(preview, preview->ToWidget().map(QPointF(80.5, 30.5))); };
    // These refer into mine, so a turn that writes to ball, stripe or halo changes what Rendered
    // draws next.
    LightComponentSettings &ball = mine.settings[rowOf(u"辉光球"_s)],
                           &stripe = mine.settings[rowOf(u"带状"_s)],
                           &halo = mine.settings[rowOf(u"衰减光环"_s)];
    // The turns build on one another, so their order matters. A row belongs to the light added or
    // chosen last: brightness 180 goes to the stripe, 160 to the halo. Once the stripe is deleted,
    // 斜面比例 must reach the ball again.
    ExpectEachTurnShows(
        dialog,
        {adds(u"辉光球"_s),
         {u"晕环"_s, true, ball.flags[1]},
         adds(u"带状"_s),
         {u"亮度"_s, 180, stripe.rows[0]},
         {u"颜色"_s, qRgb(0, 200, 90), stripe.colors[0]},
         adds(u"衰减光环"_s),
         {u"亮度"_s, 160, halo.rows[0]},
         {u"构成光源"_s, dimsStripe, [&] { stripe.rows[0] = 50; }},
         {u"-删除"_s, [](QWidget& dialog) { ClickOn(dialog, u"-删除"_s); },
          [&] { std::erase(mine.components, rowOf(u"带状"_s)); }},
         {u"斜面比例"_s, 60, ball.rows[1]},
         {u"a click into the picture"_s, moves, [&] { mine.centre = QPoint(80, 30); }}},
        [&] { return Rendered(mine, picture); },
        [&](const QImage& wanted) {
            ClickOn(dialog, u"执行试一下"_s);
            return preview->Picture() == wanted;
        });
}

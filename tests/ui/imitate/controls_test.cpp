/*
 * Drives the imitation panel through its aspects, modes and tendencies and compares the layer with
 * what the core function gives for the same options. Each turn pairs an action on the panel with
 * the matching change to v; the wanted picture is then computed by ImitatePicture from v, and the
 * panel's is fetched by clicking 试一下. All aspects share one v and one panel, so each has to be
 * switched off before the next begins.
 */
#include <QDockWidget>

#include "core/imitate/imitation.h"
#include "ui/dialog_turns.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct ImitationControls : DialogTurns {
    ImitationControls() {
        // Light enough for every band of tones; its commonest grey is one that the reference can raise.
        picture = Painted(64, 48, [this](int x, int y) {
            // The lambda still reads the old picture, since the assignment happens after Painted
            // has returned. Rows 0 to 3 are plain grey 90; below them the brightening grows by 2
            // percent a row, from 108 percent in row 4.
            return y < 4 ? Grey(90) : picture.pixelColor(x, y).lighter(100 + 2 * y).rgb();
        });
        program.Add(picture);
        Choose(program, kImitationPanel);
        // Only the action of this turn is used, with no change to v attached: it presses the
        // button and answers with the reference's file.
        Asked(u"挑选被模仿图"_s, FileOf(reference.picture), {}).hand(panel);
    }

    // Ticks an aspect, goes through its modes and, if it has them, the tones, and lets it go again.
    template <class Mode>
    void FollowAspect(const QString& name, AspectOptions& aspect, const QString& list,
                      const std::vector<std::pair<QString, Mode>>& modes, bool hasTones) {
        // An empty label means that the dialog has the modes as items of their own to be ticked,
        // not as entries of a labelled list. The answer runs after this lambda has returned, so it
        // copies its texts, while row stays a reference into v.
        const auto option = [&](const QString& label, const QString& item, int& row, int value) {
            const Use answer = [=](QDialog& dialog) {
                label.isEmpty() ? Set(dialog, item, true) : Set(dialog, label, item);
                Accept(dialog);
            };
            return Asked(name + u"选项"_s, answer, [&row, value] { row = value; });
        };
        std::vector<Turn> turns;
        for (const auto& [item, mode] : modes) turns.push_back(option(list, item, aspect.mode, int(mode)));
        // Ticking the aspect and choosing its first mode become one turn, so both are in force at
        // the first comparison.
        turns[0] = Turn(name, true, aspect.on) + turns[0];
        using enum Tendency;
        if (hasTones)
            for (const auto& [item, tones] : {std::pair(u"倾向亮色"_s, Highlights),
                                              {u"倾向中间色"_s, Midtones},
                                              {u"倾向暗色"_s, Shadows}})
                turns.push_back(option(u"模仿倾向性"_s, item, aspect.tendency, int(tones)));
        // Without this last turn the aspect would remain on in v and in the panel and mix into the
        // comparisons of the next one.
        turns.push_back({name, false, aspect.on});
        ExpectEachTurnShows(
            panel, turns, [this] { return Changed([this](QImage& p) { ImitatePicture(p, reference, v); }); },
            [this](const QImage& wanted) {
                // The preview comes later than the click, so the layer is polled until it equals
                // the wanted picture exactly.
                qobject_cast<QAbstractButton*>(ControlOf(panel, u"试一下"_s))->click();
                return QTest::qWaitFor([&] { return program.Layer().picture == wanted; });
            });
    }

    // These members are ready before the constructor's body runs, which needs both the reference
    // and the panel; program belongs to the base and is built earlier still.
    const ImitationReference reference{Patchwork(150, 120).rgbSwapped()};
    QDockWidget& panel = *program.frame.Panel(u"ImitationPanel"_s);
    ImitationOptions v;
};

TEST_F(ImitationControls, EachAspectModeAndTendency) {
    const QString way = u"模仿方式"_s;
    using Light = ImitateLightMode;
    FollowAspect<Light>(u"模仿光感"_s, v.light, u"光感模仿"_s,
                        {{u"玻璃反光"_s, Light::Glass},
                         {u"增加质感"_s, Light::Texture},
                         {u"开裂的墙皮"_s, Light::CrackedPlaster},
                         {u"光感强化"_s, Light::Intensified}},
                        false);
    using Greys = ImitateGreyMode;
    FollowAspect<Greys>(
        u"模仿灰度"_s, v.grey, way,
        {{u"升位模仿"_s, Greys::Raised}, {u"逆向模仿"_s, Greys::Reversed}, {u"降位模仿"_s, Greys::Lowered}},
        true);
    using Step = ImitateStepMode;
    FollowAspect<Step>(u"模仿色阶"_s, v.step, way,
                       {{u"扩散模仿"_s, Step::Diffused},
                        {u"强化模仿"_s, Step::Strengthened},
                        {u"强化平均色模仿"_s, Step::StrengthenedMean}},
                       false);
    using Hue = ImitateHueMode;
    // The empty list name selects the ticked items described above. Bright, middle and dark are
    // modes of their own here, so no turns for tendencies are added.
    FollowAspect<Hue>(u"模仿色彩"_s, v.hue, {},
                      {{u"比例仿色"_s, Hue::Proportional},
                       {u"贴近仿色"_s, Hue::Close},
                       {u"仿高亮色"_s, Hue::Highlights},
                       {u"仿中间色"_s, Hue::Midtones},
                       {u"仿低亮色"_s, Hue::Shadows}},
                      false);
    using Level = ImitateLevelMode;
    FollowAspect<Level>(
        u"模仿饱和度"_s, v.saturation, way,
        {{u"贴近模仿"_s, Level::Close}, {u"逆向模仿"_s, Level::Reversed}, {u"均衡模仿"_s, Level::Balanced}},
        true);
    FollowAspect<Level>(u"模仿亮度"_s, v.value, way,
                        {{u"贴近亮度模仿"_s, Level::Close},
                         {u"逆向亮度模仿"_s, Level::Reversed},
                         {u"均衡亮度模仿"_s, Level::Balanced}},
                        true);
}

}  // namespace

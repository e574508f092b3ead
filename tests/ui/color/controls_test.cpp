/*
 * Turns the controls of the colour dialogs one by one and compares the outcome with values the
 * test keeps itself. A turn pairs the hand that moves a control with the change it means for those
 * values. The duotone is compared as a picture, the settings as a whole struct, and the colour
 * board just by the type of its window.
 */
#include "core/adjust/recolor.h"
#include "core/color/duotone.h"
#include "ui/color/color_settings_dialog.h"
#include "ui/dialog_turns.h"
#include "ui/widgets/color_board.h"

using namespace Qt::Literals::StringLiterals;

namespace {

using ColorControls = DialogTurns;

TEST_F(ColorControls, EachInkOfTheDuotoneCounts) {
    // Grows with the kind: each kind adds a black ink and the ink row after it colours the last
    // one, so the order of the rows matters.
    std::vector<QRgb> inks = {Grey(0)};
    const auto kind = [&](const QString& item) {
        return Turn(
            u"类型"_s, [=](QWidget& page) { Set(page, u"类型"_s, item); }, [&] { inks.push_back(Grey(0)); });
    };
    const auto ink = [&](const QString& label, QRgb color) {
        return Turn(
            label, [=](QWidget& page) { Set(page, label, QColor(color)); },
            [=, &inks] { inks.back() = color; });
    };
    Follow(kModeDuotone, [&](QImage& p) { Colorize(p, MixInks(inks)); },
           {ink(u"油墨 1"_s, qRgb(200, 100, 0)), kind(u"双色调"_s), ink(u"油墨 2"_s, qRgb(0, 0, 255)),
            kind(u"三色调"_s), ink(u"油墨 3"_s, qRgb(0, 200, 90)), kind(u"四色调"_s),
            ink(u"油墨 4"_s, qRgb(250, 0, 200))});
}

TEST_F(ColorControls, EachSettingComesIntoForce) {
    ColorSettings v = program.frame.colors;
    const auto intent = [&](const QString& item, int its) {
        return Item(u"渲染意图"_s, item, v.m_nRenderingIntent, its);
    };
    // Intent 0 comes last because it is the default and would change nothing as the first turn.
    // The two ticks are negated when the table is built, before any turn runs.
    const Turn turns[] = {
        intent(u"相对比色"_s, 1),
        intent(u"饱和度"_s, 2),
        intent(u"绝对比色"_s, 3),
        intent(u"可感知"_s, 0),
        Item(u"RGB 策略"_s, u"转换为工作中的配置文件"_s, v.m_nRgbPolicy, kPolicyConvertToWorking),
        Item(u"RGB 策略"_s, u"关"_s, v.m_nRgbPolicy, kPolicyOff),
        Item(u"CMYK 策略"_s, u"转换为工作中的配置文件"_s, v.m_nCmykPolicy, kPolicyConvertToWorking),
        Item(u"CMYK 策略"_s, u"保留嵌入的配置文件"_s, v.m_nCmykPolicy, kPolicyKeepEmbedded),
        {u"打开带有配置文件的图像时先提示"_s, !v.m_bAskWhenOpening, v.m_bAskWhenOpening},
        {u"把图像中的配置文件另存一份"_s, !v.m_bSaveProfileSeparately, v.m_bSaveProfileSeparately}};
    for (const Turn& turn : turns) {
        // Each turn opens the window afresh while v gathers all turns so far, so a setting lost
        // between two openings fails too.
        UseNextDialog([this] { Choose(program, kColorSettings); },
                      [&](QDialog& dialog) { turn.hand(dialog), Accept(dialog); });
        turn.means();
        EXPECT_EQ(program.frame.colors, v) << turn.label.toStdString();
    }
}

TEST_F(ColorControls, TheBoardCommandOpensTheBoard) {
    Choose(program, kColorBoard, {[](QDialog& dialog) {
               EXPECT_TRUE(qobject_cast<CColorBoardDlg*>(&dialog));
               dialog.reject();
           }});
}

}  // namespace

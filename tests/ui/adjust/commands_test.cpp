/*
 * Runs adjustment commands on pictures of one colour and compares single pixels, and the number
 * and names of the history steps, with values written out by hand. A picture is added first and
 * the command run on it; where a dialog opens, a value is typed and OK clicked before the pixel is
 * read. A freshly added layer already holds one step, so steps[1] is the command's own.
 */
#include <gtest/gtest.h>

#include "ui/adjust/adjust_commands.h"
#include "ui/adjust_hand.h"

using namespace Qt::Literals::StringLiterals;

namespace {

QRgb Gray(int level) {
    return qRgb(level, level, level);
}

// The expected levels fit a weight of (mask - 128) / 127, cut to a whole level, so a mask up to
// 128 moves nothing. Full inversion takes 100 to 155; a mask of 192 gives 100 + 55 * 64 / 127 =
// 127.7, thus 127.
TEST(PixelCommands, InvertMovesByMaskValue) {
    Program program;
    program.Add(NewPicture(20, 10, Gray(100)));
    const std::vector<std::pair<int, int>> cases = {{0, 100},   {128, 100}, {129, 100},
                                                    {192, 127}, {254, 154}, {255, 155}};
    CObjSelect& selection = program.Layer().selection;
    selection.CreateBlank(QRect(2, 0, 12, 20));  // it reaches beyond the picture
    // SetPixel counts from the corner of the selection: column i lies at x = 2 + i of the picture.
    // Rows 10 to 19 have no picture under them.
    for (size_t i = 0; i < cases.size(); ++i)
        for (int y = 0; y < 20; ++y) selection.SetPixel(static_cast<int>(i), y, cases[i].first);
    program.frame.Commands().Run(kAdjustInvert);
    for (size_t i = 0; i < cases.size(); ++i)
        for (const int y : {0, 9})
            EXPECT_EQ(program.Pixel(2 + static_cast<int>(i), y), Gray(cases[i].second)) << cases[i].first;
    EXPECT_EQ(program.Pixel(1, 5), Gray(100));
    ASSERT_EQ(program.Layer().steps.size(), 2u);
    EXPECT_EQ(program.Layer().steps[1].name, u"反相_图层0"_s);
}

TEST(AdjustCommands, DoWhatTheyAreCalled) {
    struct Case {
        int command;
        QString label, value;  // what is typed; nothing for a command that asks nothing
        QRgb from, to;
        QString step;
    };
    const QString none;
    // Contrast 100 doubles the distance from 128: 100 becomes 72, 64 becomes 0, and 200 would be
    // 272 and is held at 255. Black at 10 takes 128 to 118 * 255 / 245 = 122.
    const std::vector<Case> cases = {
        {kAdjustDesaturate, none, none, qRgba(200, 100, 50, 9), qRgba(124, 124, 124, 9), u"去色"_s},
        {kAdjustEqualize, none, none, Gray(0), Gray(0), u"色调均化"_s},
        {kAdjustThreshold, u"阈值"_s, u"128"_s, Gray(128), Gray(0), u"阈值"_s},
        {kAdjustThreshold, u"阈值"_s, u"1"_s, Gray(3), Gray(255), u"阈值"_s},
        {kAdjustPosterize, u"色阶数"_s, u"4"_s, Gray(255), Gray(252), u"色调分离"_s},
        {kAdjustBrightness, u"对比度"_s, u"100"_s, qRgb(100, 64, 200), qRgb(72, 0, 255), u"亮度/对比度"_s},
        {kAdjustShadowHighlight, u"亮度"_s, u"100"_s, Gray(30), Gray(35), u"阴影高光"_s},  // as it opens
        {kAdjustHueSaturation, u"色相"_s, u"-120"_s, qRgb(255, 0, 0), qRgb(0, 0, 255), u"色彩饱和度"_s},
        {kAdjustLevels, u"黑"_s, u"10"_s, qRgb(10, 128, 255), qRgb(0, 122, 255), u"色阶"_s},
        {kAdjustExposure, u"位移"_s, u"-0.5"_s, qRgb(127, 191, 255), qRgb(0, 128, 255), u"曝光度"_s},
        {kAdjustChannelMixer, u"绿色"_s, u"100"_s, qRgb(100, 101, 50), qRgb(50, 101, 50), u"通道混合"_s},
        {kAdjustPhotoFilter, u"浓度"_s, u"250"_s, Gray(255), qRgb(234, 196, 128), u"照片滤镜"_s},
        {kAdjustColor, u"青色"_s, u"100"_s, qRgb(0, 255, 255), qRgb(0, 217, 245), u"调整颜色"_s},
        {kAdjustSelectiveColor, u"青色"_s, u"100"_s, qRgb(255, 0, 0), qRgb(155, 62, 90), u"可选颜色"_s},
        {kAdjustMatchColor, u"亮度"_s, u"50"_s, qRgb(200, 100, 0), qRgb(255, 150, 0), u"匹配颜色"_s},
        {kAdjustReplaceColor, u"明度"_s, u"50"_s, Gray(240), Gray(127), u"替换颜色"_s},
        {kAdjustShadowHighlight, u"亮度"_s, u"101"_s, Gray(200), Gray(196), u"阴影高光"_s},
        {kAdjustShadowHighlight, u"亮度"_s, u"101"_s, Gray(255), Gray(255), u"阴影高光"_s},
    };
    Program program;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.step.toStdString() + " " + c.value.toStdString());
        program.Add(NewPicture(30, 20, c.from));
        program.frame.Commands().Run(c.command);
        // A null value, unlike an empty one, marks a command that acts at once; waiting for a
        // dialog there would fail.
        if (!c.value.isNull()) {
            OpenDialog open(program);
            ASSERT_TRUE(open);
            open.Type(c.label, c.value);
            open.Click(u"确定"_s);
            EXPECT_TRUE(Soon([&] { return !open.dialog; }));
        }
        EXPECT_EQ(program.Pixel(7, 7), c.to) << std::hex << program.Pixel(7, 7);
        ASSERT_EQ(program.Layer().steps.size(), 2u);
        EXPECT_EQ(program.Layer().steps[1].name, c.step + u"_图层0"_s);
    }
}

// Those that show a small picture leave the layer alone until OK.
TEST(AdjustCommands, ThumbnailDialogsLeaveTheLayerAlone) {
    Program program;
    program.Add(NewPicture(900, 300, Gray(200)));
    program.frame.Commands().Run(kAdjustThreshold);
    OpenDialog open(program);
    open.Slide(u"阈值"_s, true);
    // Gives a delayed preview the time to run; without the wait the pixel could be unchanged
    // merely because nothing had happened yet.
    QTest::qWait(50);
    EXPECT_EQ(program.Pixel(5, 5), Gray(200));
    open.Click(u"取消"_s);
    EXPECT_EQ(program.Layer().steps.size(), 1u);
}

}  // namespace

/*
 * Works the brush panel inside a running program and checks it against the settings, the option
 * bar and the painted pixels. Painter opens a white picture, chooses a tool and shows the panel.
 * The settings that Brush returns go with the tool chosen at that moment, so a test chooses the
 * tool first and sets values afterwards. The BrushPanel tests look at widgets, found by their
 * text; the BrushStrokes tests write settings directly, send mouse events and read back pixels and
 * the layer's steps.
 */
#include <gtest/gtest.h>

#include <QComboBox>
#include <QDockWidget>
#include <QDoubleSpinBox>
#include <QRadioButton>
#include <QSpinBox>
#include <QToolBar>
#include <QToolButton>
#include <set>
#include <stdexcept>

#include "core/base/folders.h"
#include "ui/brush/brush_panel.h"
#include "ui/program_fixture.h"
#include "ui/widgets/value_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

using O = ToolOptions;
constexpr QRgb kWhite = 0xffffffff;

// The program with a white picture and the brush panel open; the brush is a plain disc.
struct Painter : Program {
    explicit Painter(ToolId tool = kToolBrush) {
        Add(NewPicture(400, 200, kWhite));
        frame.Tools().Choose(tool);
        frame.Tools().SetDefaultColors();
        // Has to follow Choose, because the settings changed here are those of the chosen tool.
        Options().brush.tipPath.clear();
        frame.ShowPanel(u"BrushPanel"_s);
        QApplication::processEvents();
    }
    CRBrushProperty& Panel() { return *frame.Panel(u"BrushPanel"_s)->findChild<CRBrushProperty*>(); }
    BrushSettings& Brush() { return Options().brush; }
    ValueRow& Row(int page, const QString& label) {
        // Searches one page and not the whole panel, because a label such as 映射 is used for the
        // tip as well as for the texture.
        for (auto* row : Panel().Page(page)->findChildren<ValueRow*>())
            if (row->Label() == label) return *row;
        throw std::runtime_error(label.toStdString());
    }
    void Type(int page, const QString& label, double value) {
        Row(page, label).findChild<QDoubleSpinBox*>()->setValue(value);
    }
    void Choose(const QString& way) {
        for (auto* button : Panel().findChildren<QRadioButton*>())
            if (button->text() == way) return button->click();
        FAIL() << qPrintable(way);
    }
    QStringList Tabs() {
        QStringList shown;
        // isHidden asks about the tab itself and does not depend on its window being on screen.
        for (auto* tab : Panel().findChildren<QToolButton*>())
            if (!tab->isHidden() && !tab->text().isEmpty()) shown << tab->text();
        return shown;
    }
    // Columns of row 100 that are painted, in runs.
    int Runs() {
        int runs = 0;
        // Counts each step from white to painted, so a run counts once, at its left edge; one that
        // begins in column 0 is not counted.
        for (int x = 1; x < 400; ++x) runs += Pixel(x, 100) != kWhite && Pixel(x - 1, 100) == kWhite;
        return runs;
    }
};

TEST(BrushPanel, AndTheOptionBarShowTheSame) {
    Painter p;
    p.Type(CRBrushProperty::Shape, u"大小"_s, 37);
    p.Type(CRBrushProperty::Mix, u"最高透明度"_s, 80);
    EXPECT_EQ(p.Options().m_nBrushSize, 37);
    auto* bar = p.frame.findChild<QToolBar*>(u"OptionBar"_s);
    const auto numbers = bar->findChildren<QSpinBox*>();
    ASSERT_EQ(numbers.size(), 2);
    EXPECT_EQ(numbers[0]->value(), 80);
    EXPECT_EQ(numbers[1]->value(), 37);
    numbers[1]->setValue(64);
    EXPECT_EQ(p.Row(CRBrushProperty::Shape, u"大小"_s).Int(), 64);

    // The bar shows a blend mode as long as it paints, and no longer.
    auto* modes = bar->findChild<QComboBox*>();
    // Qt sends activated only for a choice by the user, not for an index set from code, so the
    // test sends it itself.
    modes->setCurrentIndex(3);
    emit modes->activated(3);
    EXPECT_TRUE(p.Brush().modeOnly);
    // Leaving the mode puts the bar back to 0, but the mode is remembered: coming back shows 3
    // again.
    p.Choose(u"仅应用到通道"_s);
    EXPECT_EQ(modes->currentIndex(), 0);
    p.Choose(u"仅应用模式"_s);
    EXPECT_EQ(modes->currentIndex(), 3);
}

TEST(BrushPanel, KeepsWhatEachToolHasSet) {
    Painter p;
    p.Type(CRBrushProperty::Mix, u"最高透明度"_s, 90);
    p.frame.Tools().Choose(kToolPencil);
    EXPECT_EQ(p.Brush().size, 3);
    p.Type(CRBrushProperty::Shape, u"大小"_s, 50);
    EXPECT_EQ(p.Brush().size, 10);  // as large as a pencil gets
    p.frame.Tools().Choose(kToolMove);
    p.Type(CRBrushProperty::Mix, u"最高透明度"_s, 70);  // for the brush, though it is chosen afterwards
    p.frame.Tools().Choose(kToolBrush);
    EXPECT_EQ(p.Brush().size, 50);
    EXPECT_EQ(p.Brush().maxOpacity, 70);
}

TEST(BrushPanel, ChoosingAPatternForTheBucketLeavesTheBrushItsColor) {
    Painter p(kToolPaintBucket);
    p.Brush().textureMode = BrushSettings::FullColor;  // as the bucket's button does
    p.Type(CRBrushProperty::Texture, u"映射"_s, 20);
    p.frame.Tools().Choose(kToolBrush);
    EXPECT_EQ(p.Brush().textureMode, BrushSettings::NoTexture);
    // The brush has no texture to map, so the row must be grey and its tool tip must not be empty.
    const ValueRow& unread = p.Row(CRBrushProperty::Texture, u"映射"_s);
    EXPECT_FALSE(unread.isEnabled());
    EXPECT_FALSE(unread.toolTip().isEmpty());
}

TEST(BrushPanel, AnyColorIsGreyWhereTheStrokeChangesItsTip) {
    const auto isOffered = [](Painter& p) {
        for (auto* button : p.Panel().findChildren<QRadioButton*>())
            if (button->text() == u"任意颜色"_s) {
                // The tool tip must be empty while the button can be used, and filled when it
                // cannot.
                EXPECT_EQ(button->toolTip().isEmpty(), button->isEnabled());
                return button->isEnabled();
            }
        throw std::runtime_error("no such button");
    };
    // One flag at a time, each in a new program, so that none is left over from the round before.
    for (bool BrushSettings::*change :
         {&BrushSettings::changeSize, &BrushSettings::changeRoundness, &BrushSettings::changeAngle}) {
        Painter p;
        EXPECT_TRUE(isOffered(p));
        p.Choose(u"渐变颜色"_s);
        EXPECT_TRUE(isOffered(p));  // in its place
        p.Brush().*change = true;
        // The flag was written past the panel, so the program has to be told before the button can
        // follow.
        p.frame.Tools().TellChanged();
        EXPECT_FALSE(isOffered(p));
        p.frame.Tools().Choose(kToolPatternStamp);  // changes nothing along the stroke
        EXPECT_TRUE(isOffered(p));
    }
}

TEST(BrushPanel, ShowsThePagesThatAToolHasAUseFor) {
    const QString shape = u"形状"_s, texture = u"纹理"_s, mix = u"笔尖与图层结合方式"_s, many = u"多笔尖"_s,
                  color = u"动作更替"_s;
    const std::pair<ToolId, QStringList> cases[] = {{kToolBrush, {shape, texture, mix, many, color}},
                                                    {kToolPencil, {shape, texture, color}},
                                                    {kToolEraser, {shape}},
                                                    {kToolPatch, {texture}},
                                                    {kToolMove, {shape, texture, mix, many, color}}};
    Painter p;
    for (const auto& [tool, tabs] : cases) {
        // Each round starts from the 多笔尖 page: a tool without that tab must move the panel to
        // another page, and a tool with it must stay there.
        p.Panel().SetPage(CRBrushProperty::Element);
        p.frame.Tools().Choose(tool);
        EXPECT_EQ(p.Tabs(), tabs) << tool;
        EXPECT_FALSE(p.Panel().Page(p.Panel().CurrentPage())->isHidden());
        EXPECT_EQ(p.Panel().CurrentPage() == CRBrushProperty::Element, tabs.contains(many)) << tool;
    }
}

TEST(BrushPanel, ComesUpBeforeTheFirstStrokeAndStaysClosed) {
    // A bare Program, since Painter would open the panel itself.
    Program p;
    p.Add(NewPicture(200, 200, kWhite));
    QDockWidget* panel = p.frame.Panel(u"BrushPanel"_s);
    p.frame.Tools().Choose(kToolPaintBucket);
    EXPECT_FALSE(panel->isVisible());
    p.frame.Tools().Choose(kToolBrush);
    EXPECT_TRUE(panel->isVisible());
    // Once closed by hand, the panel must stay away both when a tool with a page in it is chosen
    // and when a stroke is made.
    panel->close();
    p.frame.Tools().Choose(kToolEraser);
    p.Click({100, 100});
    EXPECT_FALSE(panel->isVisible());
}

TEST(BrushStrokes, ARowOfTipsPaintsLinesSideBySide) {
    Painter p;
    p.Brush().arrange = true;
    p.Brush().size = 11;
    p.Brush().gap = 20;
    p.Drag({{200, 60}, {200, 140}});
    EXPECT_EQ(p.Runs(), 5);
    // The five lines are one stroke and must not add a step each.
    EXPECT_EQ(p.Layer().steps.size(), 2u);
}

TEST(BrushStrokes, ASprayCanPaintsAsLongAsItIsPressed) {
    Painter p;
    p.Brush().spray = true;
    p.Send(QEvent::MouseButtonPress, {200, 100}, Qt::LeftButton);
    // The press itself paints nothing; the first dab comes while events are being processed.
    EXPECT_EQ(p.Layer().picture, NewPicture(400, 200, kWhite));
    const auto painted = [&] { return p.Layer().picture != NewPicture(400, 200, kWhite); };
    EXPECT_TRUE(QTest::qWaitFor(painted, 2000));
    p.Send(QEvent::MouseButtonRelease, {200, 100}, Qt::NoButton);
    const QImage after = p.Layer().picture;
    // Time for two more dabs at ten a second, so an unchanged picture shows that the can has
    // stopped.
    QTest::qWait(250);
    EXPECT_EQ(p.Layer().picture, after);
    // The can may flatten single dabs, but that must not reach the settings of the tool.
    EXPECT_EQ(p.Brush().roundness, 100);
    EXPECT_EQ(p.Layer().steps.size(), 2u);
}

TEST(BrushStrokes, AChangingBrushPaintsWhenTheButtonIsReleased) {
    Painter p;
    p.Brush().changeSize = true;
    p.Brush().spacing = 10;
    p.Send(QEvent::MouseButtonPress, {60, 100}, Qt::LeftButton);
    p.Send(QEvent::MouseMove, {340, 100}, Qt::LeftButton);
    // The tip changes over the length of the stroke, so nothing is painted before its end is
    // known.
    EXPECT_EQ(p.Pixel(60, 100), kWhite);
    p.Send(QEvent::MouseButtonRelease, {340, 100}, Qt::NoButton);
    // At the start the tip reaches 18 pixels below the line; 20 pixels before the end it no longer
    // does.
    EXPECT_NE(p.Pixel(60, 118), kWhite);
    EXPECT_NE(p.Pixel(320, 100), kWhite);
    EXPECT_EQ(p.Pixel(320, 118), kWhite);  // thin by now
    p.Click({200, 40});                    // a way of one point paints nothing
    EXPECT_EQ(p.Layer().steps.size(), 2u);
}

TEST(BrushStrokes, AnyColorGivesEachDabItsOwn) {
    Painter p;
    p.Brush().colorWay = BrushSettings::AnyColor;
    p.Brush().maxOpacity = 100;
    p.Brush().size = 11;
    p.Brush().spacing = 40;
    p.Drag({{20, 100}, {380, 100}});
    std::set<QRgb> colors;
    for (int x = 20; x <= 380; x += 40) colors.insert(p.Pixel(x, 100));
    // Ten dabs lie 40 apart from 20 to 380; asking for more than 7 colours leaves room for chance
    // repeats.
    EXPECT_GT(colors.size(), 7u);
    // A tool without that page paints with the colour that its own bar names.
    p.frame.Tools().Choose(kToolColorReplace);
    p.Options().m_nColorReplaceSampling = p.Brush().colorSource = BrushSettings::Foreground;
    p.Brush().maxOpacity = 100;
    p.Click({200, 40});
    EXPECT_EQ(p.Pixel(200, 40), 0xff000000);
}

// With a soft tip the dabs that follow must not take the stroke away again.
TEST(BrushStrokes, WithThePictureAloneASoftStrokeStaysAndDoesNotBuildUp) {
    Painter p;
    p.Brush().tipPath = DataPath(u"brush/01-soft.png"_s);
    p.Brush().fromPicture = true;
    p.Drag({{60, 100}, {340, 100}, {60, 100}});
    // Going there and back covers each place repeatedly, yet the grey must stay near 128, half way
    // from white to black. The ends of the way are left out, where the soft tip fades.
    for (int x = 80; x < 320; x += 20) EXPECT_NEAR(qGray(p.Pixel(x, 100)), 128, 4) << x;
}

}  // namespace

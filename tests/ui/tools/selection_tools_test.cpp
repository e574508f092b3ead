/*
 * Puts the selection tools through mouse and key input on a whole program and checks the mask that
 * ends up in the layer. Selecting opens one picture at zoom 1 and chooses the tool; a test then
 * draws in picture coordinates and reads back the bounding rectangle, single values or the number
 * of fully selected pixels. Some tests write an option directly, which sets what the next step
 * uses, while others type into the field on the bar, which also reworks the selection that is
 * already there.
 */
#include <gtest/gtest.h>

#include <QSpinBox>

#include "ui/adjust_hand.h"
#include "ui/dialogs.h"
#include "ui/tools/option_bar.h"
#include "ui/tools/shape/shape_models.h"
#include "ui/widgets/picture_list.h"

namespace {

using namespace Qt::Literals::StringLiterals;

constexpr QRgb kWhite = 0xffffffff, kRed = 0xffff0000, kBlue = 0xff0000ff;

// A picture of one colour with a rectangle of another.
QImage Picture(QSize size, const QRect& rect = {}, QRgb color = kRed, QRgb ground = kWhite) {
    // The rectangle has to lie inside the picture. The default one has width and height 0, so the
    // loops do not run and the ground colour is all there is.
    QImage picture = NewPicture(size.width(), size.height(), ground);
    for (int y = rect.top(); y < rect.top() + rect.height(); ++y)
        for (int x = rect.left(); x < rect.left() + rect.width(); ++x) picture.setPixel(x, y, color);
    return picture;
}

struct Selecting : Program {
    explicit Selecting(ToolId tool, const QImage& picture = Picture({300, 300})) {
        Add(picture);
        View().SetZoom(1);
        frame.Tools().Choose(tool);
        // Pending events are handled before a test looks for visible fields on the bar or sends
        // its first gesture.
        QApplication::processEvents();
    }
    CObjSelect& Selection() { return Layer().selection; }
    // Only the value 255 counts. Pixels in a soft edge are left out, so feathering lowers the
    // number although the selection still covers them.
    int Selected() {
        int count = 0;
        const CObjSelect& mask = Selection();
        for (int y = 0; y < mask.GetHeight(); ++y)
            for (int x = 0; x < mask.GetWidth(); ++x) count += mask.GetPixel(x, y) == 255;
        return count;
    }
    void Key(Qt::Key key) { QTest::keyClick(&View(), key); }

    // Null when no visible field has this tip. Type turns that into a failed check, but a test
    // that reads the value directly needs the right tool to be chosen first.
    QSpinBox* Field(const QString& tip) {
        for (QSpinBox* field : frame.findChild<OptionBar*>()->findChildren<QSpinBox*>())
            if (field->isVisible() && field->toolTip() == tip) return field;
        return nullptr;
    }
    // As a person does: over what stands there, then Enter.
    void Type(const QString& tip, const QString& number) {
        QSpinBox* field = Field(tip);
        // A failed assertion leaves only this function; the test that called it runs on with the
        // old number.
        ASSERT_TRUE(field) << tip.toStdString();
        field->setFocus();
        field->selectAll();
        QTest::keyClicks(field, number);
        QTest::keyClick(field, Qt::Key_Return);
    }
};

// The points around an ellipse, as a hand draws them.
std::vector<QPoint> Around(const QRect& rect) {
    // The last of the 101 points falls on the first, so the round is closed. For {50, 50, 100, 60}
    // it starts at (150, 80) and reaches (100, 110) at i = 25: the far sides lie at left + width
    // and top + height.
    std::vector<QPoint> way;
    for (int i = 0; i <= 100; ++i) {
        const double angle = i * 2 * M_PI / 100;
        way.emplace_back(qRound(rect.left() + rect.width() * (1 + std::cos(angle)) / 2),
                         qRound(rect.top() + rect.height() * (1 + std::sin(angle)) / 2));
    }
    return way;
}

TEST(RectMarquee, CombinesByTheModeOnTheBar) {
    // Two squares of 20 x 20 share 10 x 10 pixels: new gives 400, adding 400 + 400 - 100 = 700,
    // subtracting 400 - 100 = 300, intersecting 100, and excluding 700 - 100 = 600.
    const int selected[] = {400, 700, 300, 100, 600};
    for (int mode = 0; mode < 5; ++mode) {
        Selecting program(kToolRectMarquee);
        program.Drag({{10, 10}, {30, 30}});
        program.Options().m_nRectMarqueeMode = mode;
        program.Drag({{20, 20}, {40, 40}});
        EXPECT_EQ(program.Selected(), selected[mode]) << mode;
    }
}

TEST(RectMarquee, FollowsTheMouseAtEveryZoomAndScroll) {
    for (const double zoom : {0.25, 1.0, 4.0, 16.0}) {
        Selecting program(kToolRectMarquee, Picture({1000, 800}));
        program.View().SetZoom(zoom);
        program.View().CenterOn(QPointF(900, 700));
        // At zoom 0.25 one window pixel spans 4 picture pixels. Both ends of the drag are
        // multiples of 4, so they can be hit exactly there too; the point between them must not
        // matter.
        program.Drag({{880, 680}, {890, 700}, {920, 704}});
        EXPECT_EQ(program.Selection().GetRect(), QRect(880, 680, 40, 24)) << zoom;
    }
}

TEST(Marquees, AClickRemovesTheSelectionAndEscapeKeepsIt) {
    for (const ToolId tool : {kToolRectMarquee, kToolEllipseMarquee, kToolFreehandMarquee}) {
        Selecting program(tool);
        program.Drag(Around({50, 50, 100, 60}));
        // The rectangle replaces what the tool drew, so the selection that Escape has to keep was
        // not made by the tool under test.
        program.frame.Tools().Choose(kToolRectMarquee);
        program.Drag({{50, 50}, {150, 110}});
        program.frame.Tools().Choose(tool);

        program.Send(QEvent::MouseButtonPress, {20, 20}, Qt::LeftButton);
        program.Send(QEvent::MouseMove, {60, 60}, Qt::LeftButton);
        program.Key(Qt::Key_Escape);
        // The release arrives after Escape, as from a real hand, and must not finish the gesture
        // that was given up.
        program.Send(QEvent::MouseButtonRelease, {80, 20}, Qt::NoButton);
        EXPECT_EQ(program.Selection().GetRect(), QRect(50, 50, 100, 60)) << tool;

        program.Drag({{20, 20}, {23, 24}});  // nobody holds the mouse quite still
        EXPECT_FALSE(program.Selection().IsValid()) << tool;
    }
}

TEST(SelectionTools, WhatAClickRemovedCanBeHadBack) {
    using Gesture = void (*)(Selecting&);
    // The gestures capture nothing, so they convert to plain function pointers and can stand
    // together in one list of pairs.
    const Gesture rightClick = [](Selecting& p) {
        QTest::mouseClick(p.View().viewport(), Qt::RightButton, {}, p.At({20, 20}));
    };
    const Gesture click = [](Selecting& p) { p.Click({20, 20}); };
    // The second double click comes when the selection is already gone. It must not push the
    // rectangle out of memory in favour of anything the clicks themselves selected.
    const Gesture doubleClicks = [](Selecting& p) {
        for (int i = 0; i < 2; ++i) p.DoubleClick({20, 20});
    };
    for (const auto& [tool, remove] : {std::pair{kToolLasso, rightClick},
                                       {kToolPatch, rightClick},
                                       {kToolEllipseMarquee, click},
                                       {kToolQuickSelect, doubleClicks}}) {
        Selecting program(kToolRectMarquee);
        program.Drag({{50, 50}, {150, 110}});
        program.frame.Tools().Choose(tool);
        remove(program);
        EXPECT_FALSE(program.Selection().IsValid()) << tool;
        program.frame.Commands().Run(kSelectReselect);
        EXPECT_EQ(program.Selection().GetRect(), QRect(50, 50, 100, 60)) << tool;
    }
}

TEST(SelectionTools, WhatANewSelectionReplacedCanBeHadBack) {
    using Gesture = void (*)(Selecting&);
    const Gesture drag = [](Selecting& p) { p.Drag(Around({200, 200, 40, 40})); };
    const Gesture click = [](Selecting& p) { p.Click({220, 220}); };
    const Gesture doubleClick = [](Selecting& p) { p.DoubleClick({220, 220}); };
    // Holding Ctrl carries the selection instead of making a new one, so after these steps the
    // rectangle must still be the one to come back, not the wand's own result.
    const Gesture carried = [](Selecting& p) {
        p.Click({220, 220});
        p.Drag({{220, 220}}, Qt::ControlModifier);
        p.Send(QEvent::MouseButtonDblClick, {220, 220}, Qt::LeftButton, Qt::ControlModifier);
        p.Send(QEvent::MouseButtonRelease, {220, 220}, Qt::NoButton);
    };
    const Gesture corners = [](Selecting& p) {
        for (const QPoint at : {QPoint(200, 200), QPoint(240, 200), QPoint(240, 240)}) p.Click(at);
        p.Key(Qt::Key_Return);
    };
    // The stroke that is given up must not leave the click's own selection as the one to reselect.
    const Gesture givenUp = [](Selecting& p) {
        p.Click({220, 220});
        p.Send(QEvent::MouseButtonPress, {20, 20}, Qt::LeftButton);
        p.Key(Qt::Key_Escape);
        p.Send(QEvent::MouseButtonRelease, {20, 20}, Qt::NoButton);
    };
    for (const auto& [tool, replace] : {std::pair{kToolRectMarquee, drag},
                                        {kToolEllipseMarquee, drag},
                                        {kToolFreehandMarquee, drag},
                                        {kToolLasso, drag},
                                        {kToolPolygonLasso, corners},
                                        {kToolMagneticLasso, drag},
                                        {kToolMagicWand, click},
                                        {kToolMagicWand, doubleClick},
                                        {kToolMagicWand, carried},
                                        {kToolQuickSelect, click},
                                        {kToolQuickSelect, givenUp}}) {
        // The red square gives the wand and quick select something to find at (220, 220), well
        // away from the first selection.
        Selecting program(kToolRectMarquee, Picture({300, 300}, {200, 200, 60, 60}));
        const QRect careful(50, 50, 100, 60);
        program.Drag({{50, 50}, {150, 110}});
        program.frame.Tools().Choose(tool);
        program.Options().m_nQuickSelectMode = 0;
        int told = 0;
        // Whoever listens must not see an empty selection between the old one and the new. The
        // count shows afterwards that this check has run at all.
        QObject::connect(&program.Document(), &CVEMODoc::SelectionChanged, [&] {
            EXPECT_NE(program.Selection().GetRect(), QRect()) << "in between";
            ++told;
        });
        replace(program);
        EXPECT_GT(told, 0);
        EXPECT_NE(program.Selection().GetRect(), careful) << tool;
        Choose(program, kSelectReselect);
        EXPECT_EQ(program.Selection().GetRect(), careful) << tool;
    }
}

TEST(Marquees, ShiftMakesASquareAndCtrlCarriesTheSelection) {
    Selecting program(kToolEllipseMarquee);
    // The drag is 30 wide and 40 high; the longer side decides, giving 40 x 40.
    program.Drag({{100, 100}, {130, 140}}, Qt::ShiftModifier);
    EXPECT_EQ(program.Selection().GetRect(), QRect(100, 100, 40, 40));
    // From first to last point the mouse goes 20 right and 10 up, which takes the corner from
    // (100, 100) to (120, 90).
    program.Drag({{120, 120}, {125, 125}, {140, 110}}, Qt::ControlModifier);
    EXPECT_EQ(program.Selection().GetRect(), QRect(120, 90, 40, 40));

    program.Send(QEvent::MouseButtonPress, {140, 110}, Qt::LeftButton, Qt::ControlModifier);
    program.Send(QEvent::MouseMove, {10, 10}, Qt::LeftButton, Qt::ControlModifier);
    program.Key(Qt::Key_Escape);
    EXPECT_EQ(program.Selection().GetRect(), QRect(120, 90, 40, 40));
}

TEST(SelectionBar, TypedFeatherSoftensTheEdgeAndKeepsTheSize) {
    Selecting program(kToolFreehandMarquee);
    program.Drag(Around({50, 50, 200, 100}));
    const QRect drawn = program.Selection().GetRect();
    const int hard = program.Selected();
    EXPECT_NEAR(drawn.width(), 200, 2);
    EXPECT_NEAR(drawn.height(), 100, 2);
    EXPECT_EQ(program.Field(u"设置选取区宽度"_s)->value(), drawn.width());
    EXPECT_EQ(program.Field(u"设置选取区高度"_s)->value(), drawn.height());

    // The rectangle must not grow with the soft rim. An ellipse of 200 x 100 has about 15,700
    // pixels, so more than about 11,800 of them must stay at 255.
    program.Type(u"羽化"_s, u"5"_s);
    EXPECT_EQ(program.Selection().GetRect(), drawn);
    const int soft = program.Selected();
    EXPECT_LT(soft, hard);
    EXPECT_GT(soft, hard * 3 / 4);
    // Going to 9 and back to 5 must give the same count as 5 at once: each typed radius starts
    // from the hard edge and does not soften the last result further. That is also why 0 brings
    // the hard edge back.
    program.Type(u"羽化"_s, u"9"_s);
    program.Type(u"羽化"_s, u"5"_s);
    EXPECT_EQ(program.Selected(), soft);
    program.Type(u"羽化"_s, u"0"_s);
    EXPECT_EQ(program.Selected(), hard);
}

TEST(SelectionBar, FeatherCountsForNewSelections) {
    Selecting program(kToolRectMarquee);
    program.Options().m_nRectMarqueeFeather = 8;
    program.Drag({{20, 20}, {80, 80}});
    EXPECT_GT(program.Selection().ValueAt(21, 50), 0);
    EXPECT_LT(program.Selection().ValueAt(21, 50), 255);
    program.Options().m_nRectMarqueeMode = 1;
    // The added square comes in hard: its first column, x = 100, is at 255 although the feather
    // still stands at 8.
    program.Drag({{100, 20}, {160, 80}});
    EXPECT_EQ(program.Selection().ValueAt(100, 50), 255);
}

TEST(SelectionBar, TypedSizeStretchesOrKeepsTheRatio) {
    Selecting program(kToolFreehandMarquee);
    program.Drag(Around({50, 50, 200, 100}));
    const QRect drawn = program.Selection().GetRect();
    program.Type(u"设置选取区宽度"_s, u"100"_s);
    EXPECT_EQ(program.Selection().GetRect(), QRect(drawn.topLeft(), QSize(100, drawn.height())));
    program.Options().m_nFreehandMarqueeStyle = 1;
    // The ratio is that of the selection as it is now, already stretched to a width of 100. Going
    // to 50 halves the height; measured against the width of about 200 first drawn, it would be a
    // quarter.
    program.Type(u"设置选取区宽度"_s, u"50"_s);
    EXPECT_EQ(program.Selection().GetRect(), QRect(drawn.topLeft(), QSize(50, drawn.height() / 2)));
    EXPECT_EQ(program.Field(u"设置选取区高度"_s)->value(), drawn.height() / 2);
}

TEST(Lassos, SelectWhatIsDrawnAroundAndMindTheFlick) {
    Selecting program(kToolLasso);
    program.Drag(Around({100, 100, 80, 80}));
    const QRect drawn = program.Selection().GetRect();
    EXPECT_NEAR(drawn.width(), 80, 2);
    EXPECT_NEAR(program.Selected(), M_PI * 40 * 40, 100);
    // A flick with two legs of 20 pixels is too short to count and leaves the circle selected.
    program.Drag({{10, 10}, {30, 10}, {30, 30}});
    EXPECT_EQ(program.Selection().GetRect(), drawn);

    // Straight while Shift is held: down to the right, then up.
    program.Send(QEvent::MouseButtonPress, {20, 20}, Qt::LeftButton);
    program.Send(QEvent::MouseMove, {120, 117}, Qt::LeftButton, Qt::ShiftModifier);
    program.Send(QEvent::MouseMove, {120, 120}, Qt::LeftButton);
    program.Send(QEvent::MouseMove, {122, 20}, Qt::LeftButton, Qt::ShiftModifier);
    program.Send(QEvent::MouseButtonRelease, {122, 20}, Qt::NoButton, Qt::ShiftModifier);
    // The triangle (20, 20), (120, 120), (120, 20) holds 100 * 100 / 2 = 5000 pixels; the margin
    // is for those along its edges.
    EXPECT_NEAR(program.Selected(), 5000, 150);
}

TEST(PolygonLasso, SetsACornerAtEachClick) {
    for (const bool byKey : {false, true}) {
        Selecting program(kToolPolygonLasso);
        // A click beside the picture must not begin an outline.
        program.Click({-5, 50});
        EXPECT_FALSE(program.View().IsTracking());
        program.Click({50, 50});
        program.Click({150, 50});
        program.Click({10, 200});
        // Takes back the corner at (10, 200); had it stayed, the result would not be a square of
        // 100 x 100.
        program.Key(Qt::Key_Backspace);
        program.Click({150, 150});
        if (byKey) {
            program.Click({50, 150});
            program.Key(Qt::Key_Return);
        } else {
            program.DoubleClick({50, 150});
        }
        EXPECT_EQ(program.Selection().GetRect(), QRect(50, 50, 100, 100)) << byKey;
        EXPECT_EQ(program.Selected(), 10000) << byKey;

        // An outline given up with Escape leaves the finished selection as it was.
        program.Click({10, 10});
        program.Click({20, 10});
        program.Key(Qt::Key_Escape);
        EXPECT_FALSE(program.View().IsTracking());
        EXPECT_EQ(program.Selected(), 10000) << byKey;
    }
}

TEST(PolygonLasso, AClickOnTheFirstCornerClosesIt) {
    for (const bool twice : {false, true}) {
        Selecting program(kToolPolygonLasso);
        program.DoubleClick({50, 50});  // sets one corner
        program.Click({150, 50});
        program.Click({52, 52});  // two hold nothing
        // The click at (52, 52) became a corner of its own, since two corners enclose no area to
        // close. It has to go again for the square to come to 10000.
        program.Key(Qt::Key_Backspace);
        program.Click({150, 150});
        program.Click({50, 150});
        EXPECT_TRUE(program.View().IsTracking());
        // The first press already closes the outline, so the second one of a double click must not
        // begin another. (53, 47) only closes and is no corner, or the area would differ from
        // 10000.
        if (twice)
            program.DoubleClick({53, 47});
        else
            program.Click({53, 47});
        EXPECT_FALSE(program.View().IsTracking()) << twice;
        EXPECT_EQ(program.Selected(), 10000) << twice;
    }
}

TEST(PolygonLasso, TheFirstCornerIsReachedAtEveryZoom) {
    for (const double zoom : {0.24, 1.0, 4.77, 16.0})
        for (const QPoint aside :
             {QPoint(4, 4), QPoint(-4, -4), QPoint(4, -4), QPoint(21, 0), QPoint(0, -21)}) {
            Selecting program(kToolPolygonLasso, Picture({1000, 800}));
            program.View().SetZoom(zoom);
            QWidget* canvas = program.View().viewport();
            const QPoint start = canvas->rect().center();
            for (const QPoint way : {QPoint(0, 0), QPoint(90, 0), QPoint(90, 60)})
                QTest::mouseClick(canvas, Qt::LeftButton, {}, start + way);
            QTest::mouseClick(canvas, Qt::LeftButton, {}, start + aside);
            // The reach is 8 pixels across and down together, counted in the window: (4, 4) closes
            // the outline and (21, 0) does not. In picture pixels it would change with the zoom;
            // at 0.24 one window pixel is more than 4 of them.
            EXPECT_EQ(program.View().IsTracking(), aside.manhattanLength() > 8) << zoom << ' ' << aside.x();
        }
}

TEST(PolygonLasso, OnAThinThingTheLastCornerLiesBesideTheFirst) {
    for (const Qt::KeyboardModifiers keys :
         {Qt::KeyboardModifiers(), Qt::KeyboardModifiers(Qt::ShiftModifier)}) {
        Selecting program(kToolPolygonLasso, Picture({3000, 2000}));
        program.View().SetZoom(0.16);
        for (const QPoint corner : {QPoint(1000, 400), QPoint(1000, 1600), QPoint(1022, 1600)})
            program.Click(corner);
        // At zoom 0.16 the 22 pixels to the first corner are under 4 in the window, so this click
        // closes the outline, yet it must also count as a corner. The strip has 22 * 1200 = 26400
        // pixels; without the last corner only a triangle of 13200 would remain. Drag with one
        // point serves as a click that can carry keys.
        program.Drag({{1022, 403}}, keys);
        EXPECT_FALSE(program.View().IsTracking());
        EXPECT_GT(program.Selected(), 18 * 1200) << "no more than half of it";
    }
}

TEST(Outlines, ACommandDoesNotTakeThePictureInTheirPlace) {
    const std::vector<QPoint> points{{40, 40}, {140, 40}, {140, 140}};
    for (const ToolId tool : {kToolPolygonLasso, kToolMagneticLasso, kToolPen}) {
        SCOPED_TRACE(tool);
        Selecting program(tool);
        QString text;
        const auto draw = [&](size_t count) {
            for (size_t i = 0; i < count; ++i) {
                // The pointer moves to each point before the click, without a button, because the
                // magnetic lasso follows it between clicks.
                program.Send(QEvent::MouseMove, points[i], Qt::NoButton);
                program.Click(points[i]);
            }
        };
        draw(2);
        Choose(program, kAdjustInvert);
        EXPECT_FALSE(program.View().IsTracking()) << "a short one is given up";
        draw(3);
        // Three corners are worth keeping, so each of these commands is turned down with a message
        // and the outline goes on.
        for (const int command : {kAdjustInvert, kSelectAll, kLayerDuplicate}) {
            Choose(program, command, {Reply(QMessageBox::Ok, &text)});
            EXPECT_TRUE(text.contains(u"双击结束，Esc 放弃"_s));
            EXPECT_TRUE(program.View().IsTracking());
        }
        // Two steps are the opening state and the one inversion that went through; the commands
        // turned down added none.
        EXPECT_EQ(program.Layer().steps.size(), 2u);
        Choose(program, kStepFirst);
        EXPECT_FALSE(program.View().IsTracking()) << "other commands go on as ever";
    }
}

TEST(Outlines, HaveTheKeysAfterTheMessageAlsoBesideADialog) {
    Selecting program(kToolPolygonLasso);
    Choose(program, kAdjustLevels);
    for (const QPoint at : {QPoint(40, 40), QPoint(140, 40), QPoint(140, 140)}) program.Click(at);
    const OpenDialog levels(program);
    ASSERT_TRUE(levels);
    // The command is refused with a message while the levels dialog stays open. Once the message
    // is gone the view must have the focus, not the dialog, or Return, Escape and Backspace would
    // not reach the outline. The focus may change with a delay, hence the waiting.
    Choose(program, kEditCopy, {Reply(QMessageBox::Ok)});
    EXPECT_TRUE(QTest::qWaitFor([&] { return QApplication::focusWidget() == &program.View(); }));
}

TEST(MagneticLasso, AClickWhereItBeganClosesIt) {
    // Grey 60 meets black at x = 100. The start at x = 92 is 8 pixels from that step, within the
    // width of 10, and 60 levels are well above the contrast of 30.
    Selecting program(kToolMagneticLasso, Picture({200, 200}, {100, 0, 100, 200}, 0xff000000, 0xff3c3c3c));
    program.Options().m_nMagneticLassoWidth = 10;
    program.Options().m_nMagneticLassoContrast = 30;
    const QPoint start(92, 40);
    program.Click(start);
    program.Click(start);  // the line is still short
    for (const QPoint at : {QPoint(95, 160), QPoint(40, 160), QPoint(40, 40)}) {
        program.Send(QEvent::MouseMove, at, Qt::NoButton);
        program.Click(at);
    }
    EXPECT_TRUE(program.View().IsTracking());
    program.Send(QEvent::MouseMove, start, Qt::NoButton);
    // Three pixels off in each direction is still near enough to the beginning to close the line.
    program.Click(start + QPoint(-3, 3));
    EXPECT_FALSE(program.View().IsTracking());
    EXPECT_EQ(program.Selection().ValueAt(70, 100), 255);
    EXPECT_EQ(program.Selection().ValueAt(150, 100), 0);
}

TEST(MagneticLasso, LiesOnTheStepBesideWhichItIsDrawn) {
    // Down 5 pixels beside the step, then round through the even ground.
    const std::vector<QPoint> corners{{95, 40}, {95, 160}, {40, 160}, {40, 40}};
    // The corner list is open: the way stops at (40, 46), and the tool closes the rest up to (95,
    // 40).
    std::vector<QPoint> way;
    for (size_t i = 0; i + 1 < corners.size(); ++i)
        for (int k = 0; k < 20; ++k) way.push_back(corners[i] + (corners[i + 1] - corners[i]) * k / 20);
    for (const bool byClicks : {false, true}) {
        Selecting program(kToolMagneticLasso,
                          Picture({200, 200}, {100, 0, 100, 200}, 0xff000000, 0xff3c3c3c));
        program.Options().m_nMagneticLassoWidth = 10;
        program.Options().m_nMagneticLassoContrast = 30;
        if (byClicks) {
            program.Click(way.front());
            for (const QPoint& point : way) program.Send(QEvent::MouseMove, point, Qt::NoButton);
            program.DoubleClick(way.back());
        } else {
            program.Drag(way);
        }
        const CObjSelect& selection = program.Selection();
        ASSERT_TRUE(selection.IsValid()) << byClicks;
        // The rows near the corners are left out, as the line turns there. In between it must run
        // exactly along the step: x = 99 is the last grey column and x = 100 the first black one.
        for (int y = 50; y < 150; ++y) {
            EXPECT_EQ(selection.ValueAt(99, y), 255) << y;
            EXPECT_EQ(selection.ValueAt(100, y), 0) << y;
        }
    }
}

TEST(MagicWand, SelectsTheWholeSquareInTheCorner) {
    Selecting program(kToolMagicWand, Picture({200, 200}, {0, 0, 20, 20}));
    program.Click({5, 5});
    EXPECT_EQ(program.Selection().GetRect(), QRect(0, 0, 20, 20));
    EXPECT_EQ(program.Selected(), 400);
    program.Click({300, 5});  // beside the layer
    EXPECT_EQ(program.Selected(), 400);
    // One point with Shift held is a click that adds: the 400 red pixels and the 39600 white ones
    // make up the whole 200 x 200.
    program.Drag({{100, 100}}, Qt::ShiftModifier);
    EXPECT_EQ(program.Selected(), 40000);
}

TEST(MagicWand, ATypedToleranceRepeatsTheClick) {
    // The two colours differ by 10 in every channel. Tolerance 9 therefore stops at the square and
    // 10 takes everything, although the three differences add up to 30. The typed number works on
    // the click already made, with no second one.
    Selecting program(kToolMagicWand, Picture({100, 100}, {0, 0, 20, 20}, qRgb(10, 10, 10), qRgb(20, 0, 20)));
    program.Options().m_nMagicWandTolerance = 9;
    program.frame.Tools().TellChanged();
    program.Click({5, 5});
    EXPECT_EQ(program.Selected(), 400);
    program.Type(u"容差"_s, u"10"_s);
    EXPECT_EQ(program.Selected(), 10000);
    program.Type(u"容差"_s, u"9"_s);
    EXPECT_EQ(program.Selected(), 400);
}

TEST(MagicWand, AToleranceThatLeavesNothingKeepsTheLastSelection) {
    QImage speckled = Picture({100, 100}, {}, qRgb(10, 10, 10), qRgb(10, 10, 10));
    // Three colours take turns along the rows. As 100 leaves a remainder of 1 when divided by 3,
    // each row is shifted by one, and no pixel has the colour of its neighbour to the left, right,
    // above or below.
    for (int i = 0; i < 100 * 100; i += 3) speckled.setPixel(i % 100, i / 100, qRgb(12, 11, 10));
    for (int i = 1; i < 100 * 100; i += 3) speckled.setPixel(i % 100, i / 100, qRgb(10, 12, 11));
    Selecting program(kToolMagicWand, speckled);
    program.Click({50, 50});
    const QImage selected = program.Selection().Image();
    ASSERT_TRUE(program.Selection().IsValid());
    program.Type(u"容差"_s, u"0"_s);
    EXPECT_EQ(program.Selection().Image(), selected);
    // The click is still remembered after the tolerance that found nothing, so 32 can repeat it
    // and take the whole picture.
    program.Type(u"容差"_s, u"32"_s);
    EXPECT_EQ(program.Selected(), 10000);
}

TEST(QuickSelect, ReachesForTheEdgeAndGivesUpOnEscape) {
    Selecting program(kToolQuickSelect, Picture({300, 300}, {100, 100, 100, 100}, kBlue));
    program.Drag({{150, 150}, {155, 150}, {160, 155}, {150, 160}});
    const int selected = program.Selected();
    // A short stroke in the middle must take more than half of the 10000 blue pixels, and may
    // stray at most one pixel beyond them.
    EXPECT_GT(selected, 5000);
    EXPECT_TRUE(QRect(99, 99, 102, 102).contains(program.Selection().GetRect()));

    program.Send(QEvent::MouseButtonPress, {30, 30}, Qt::LeftButton);
    program.Send(QEvent::MouseMove, {60, 30}, Qt::LeftButton);
    // The second stroke shows while the button is still down. Escape takes back that stroke alone,
    // and the late release adds nothing.
    EXPECT_GT(program.Selected(), selected);
    program.Key(Qt::Key_Escape);
    program.Send(QEvent::MouseButtonRelease, {60, 30}, Qt::NoButton);
    EXPECT_EQ(program.Selected(), selected);
    program.DoubleClick({30, 30});
    EXPECT_FALSE(program.Selection().IsValid());
}

TEST(CustomShape, SelectsTheChosenFigureInItsOwnSize) {
    Selecting program(kToolCustomShape, Picture({900, 700}));
    auto* models = program.frame.findChild<CFreeShapeModelDlg*>();
    EXPECT_TRUE(models->isVisible());
    program.Drag({{100, 80}, {130, 90}});
    const QRect first = program.Selection().GetRect();
    EXPECT_EQ(first.topLeft(), QPoint(105, 85));  // a template has a little room around its figure
    // The drag spans only 30 x 10 = 300 pixels, so the size comes from the figure and not from the
    // mouse.
    EXPECT_GT(program.Selected(), 1000);

    auto* list = models->findChild<PictureList*>();
    // Another figure from the list, dragged up and to the left: it is placed from the upper left
    // of the two ends, (40, 30), plus the same room of 5.
    list->SetPicture(list->Files().last());
    program.Drag({{60, 50}, {40, 30}});
    EXPECT_EQ(program.Selection().GetRect().topLeft(), QPoint(45, 35));
    EXPECT_NE(program.Selection().GetRect().size(), first.size());
    const int selected = program.Selected();

    program.Click({300, 300});
    EXPECT_EQ(program.Selected(), selected) << "nothing was dragged";
    Choose(program, kSelectReselect);
    EXPECT_EQ(program.Selection().GetRect(), first) << "what a figure replaced comes back";

    program.Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(20, 20), u"small"_s), u"+"_s);
    // The new layer is only 20 x 20 and does not reach this point; the hint has to name the layer
    // “背景”.
    program.Drag({{300, 300}, {340, 340}});
    EXPECT_TRUE(program.View().Hint().contains(u"“背景”"_s));
    // The window with the figures goes away along with its tool.
    program.frame.Tools().Choose(kToolMove);
    EXPECT_FALSE(models->isVisible());
}

}  // namespace

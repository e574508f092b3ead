/*
 * Drives the transform commands on a selection the way a user would, with drags in picture
 * coordinates and keys, and checks the rectangle or image that results. Each test builds a fresh
 * program with a marquee at a known place, runs a command that lends the view a tool, then drags.
 * Return keeps the shape, Escape takes it back, and losing the selection ends the tool.
 */
#include "ui/dialogs.h"
#include "ui/select/select_commands.h"

namespace {

constexpr QRect kPlace(100, 100, 100, 60);

struct Transforming : Program {
    Transforming() {
        Add(NewPicture(400, 300, 0xffffffff));
        Selection().SelectRect(kPlace, Combine::New, Layer().Bounds());
        Document().TellSelectionChanged();
    }
    CObjSelect& Selection() { return Layer().selection; }
    void Press(Qt::Key key) { QTest::keyClick(&View(), key); }
};

}  // namespace

TEST(TransformTool, HandlesAreWithinReachAtEveryZoom) {
    for (const double zoom : {0.25, 1.0, 4.0}) {
        SCOPED_TRACE(zoom);
        Transforming program;
        program.View().SetZoom(zoom);
        Choose(program, kSelectScale);
        // QRect::bottomRight is the last pixel inside, (199, 159), so one more each way gives the
        // outer corner (200, 160).
        const QPoint corner = kPlace.bottomRight() + QPoint(1, 1);
        // Reach is measured on the screen, so the offset is divided by the zoom: 28 becomes 112
        // picture pixels at 0.25 and 7 at 4.
        program.Drag({corner + QPoint(0, static_cast<int>(28 / zoom)), {300, 250}});
        EXPECT_EQ(program.Selection().GetRect(), kPlace) << "beyond reach";
        // From 12 screen pixels away the corner is caught and goes to the pointer itself, with no
        // offset kept: it ends at (220, 180).
        program.Drag({corner + QPoint(0, static_cast<int>(12 / zoom)), {220, 200}, {220, 180}});
        EXPECT_EQ(program.Selection().GetRect(), QRect(100, 100, 120, 80));
        // The frame stays until the user is content.
        program.Drag({{100, 100}, {80, 88}});
        EXPECT_EQ(program.Selection().GetRect(), QRect(80, 88, 140, 92));
        program.Press(Qt::Key_Return);
        EXPECT_FALSE(program.View().IsToolLent());
        EXPECT_EQ(program.Selection().GetRect(), QRect(80, 88, 140, 92));
    }
}

TEST(TransformTool, EscapeTakesBackTheDragThenEverything) {
    for (const int command : {kSelectRotate, kSelectScale, kSelectLineWarp, kSelectCurveWarp}) {
        SCOPED_TRACE(command);
        Transforming program;
        Choose(program, command);
        program.Drag({{200, 160}, {240, 130}});
        const QImage first = program.Selection().Image();
        const QRect place = program.Selection().GetRect();
        EXPECT_NE(place, kPlace);

        // Scaling has moved the corner to (240, 130), so it has to be caught there. The other
        // commands are held at the first top right corner.
        const QPoint held = command == kSelectScale ? QPoint(240, 130) : QPoint(200, 100);
        program.Send(QEvent::MouseButtonPress, held, Qt::LeftButton);
        program.Send(QEvent::MouseMove, {250, 200}, Qt::LeftButton);
        // Escape comes while the button is down and drops only this drag. The release that follows
        // must not apply it after all.
        program.Press(Qt::Key_Escape);
        program.Send(QEvent::MouseButtonRelease, {250, 200}, Qt::NoButton);
        EXPECT_TRUE(program.View().IsToolLent());
        EXPECT_EQ(program.Selection().GetRect(), place);
        EXPECT_EQ(program.Selection().Image(), first);

        program.Press(Qt::Key_Escape);
        EXPECT_FALSE(program.View().IsToolLent());
        EXPECT_EQ(program.Selection().GetRect(), kPlace);
    }
}

TEST(TransformTool, TurnsWithTheMouse) {
    Transforming program;
    Choose(program, kSelectRotate);
    // A quarter turn about the centre (150, 130): 100 by 60 becomes 60 by 100, with its top left
    // at (120, 80).
    program.Drag({{190, 130}, {180, 90}, {150, 90}});
    EXPECT_EQ(program.Selection().GetRect(), QRect(120, 80, 60, 100));
    program.Press(Qt::Key_Return);
    EXPECT_EQ(program.Selection().GetRect(), QRect(120, 80, 60, 100));
}

TEST(TransformTool, ASideDraggedOntoTheOtherLeavesTheLastShape) {
    Transforming program;
    Choose(program, kSelectScale);
    program.Drag({{200, 130}, {150, 130}});
    // This would leave a width of 0, so the width of 50 stays, and the side can still be caught at
    // x = 150.
    program.Drag({{150, 130}, {100, 130}});
    EXPECT_EQ(program.Selection().GetRect(), QRect(100, 100, 50, 60));
    program.Drag({{150, 130}, {180, 130}});
    EXPECT_EQ(program.Selection().GetRect(), QRect(100, 100, 80, 60));
}

TEST(TransformTool, EndsWhenItsSelectionGoes) {
    Transforming program;
    Choose(program, kSelectCurveWarp);
    Choose(program, kSelectNone);
    EXPECT_FALSE(program.View().IsToolLent());
    EXPECT_FALSE(program.Selection().IsValid());
}

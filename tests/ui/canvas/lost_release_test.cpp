/*
 * Checks that a drag ends properly when the release of the button never reaches the view, because
 * of a message, a menu or a deleted layer. The tests start with the button down, take the release
 * away and look at the tracking, the history and the pixels.
 */
#include "ui/dialogs.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Leaves the button down after a move from (30, 30) to (60, 30), on the upper of two black layers.
struct Pressed : Program {
    explicit Pressed(ToolId tool) {
        Add(NewPicture(300, 200, 0xff000000));
        Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(300, 200, 0xff000000), u"b"_s), u"+"_s);
        frame.Tools().Choose(tool);
        Send(QEvent::MouseButtonPress, {30, 30}, Qt::LeftButton);
        Send(QEvent::MouseMove, {60, 30}, Qt::LeftButton);
    }
};

TEST(LostRelease, EndsTheStrokeAsAReleaseDoes) {
    const std::function<void(Program&)> ways[] = {
        [](Program& p) {
            // A move without a button shows that the release was missed. The stroke is kept as a
            // step but must not run on to (200, 150).
            p.Send(QEvent::MouseMove, {200, 150}, Qt::NoButton);
        },
        [](Program& p) { Answer({Reply(QMessageBox::Ok)}, [&] { p.frame.Tell(u"x"_s); }); }};
    for (const auto& lose : ways) {
        Pressed p(kToolBrush);
        lose(p);
        EXPECT_FALSE(p.View().IsTracking());
        EXPECT_EQ(p.Layer().steps.size(), 2u);
        EXPECT_NE(p.Pixel(60, 30), 0xff000000);
        EXPECT_EQ(p.Pixel(200, 150), 0xff000000);
    }
}

TEST(LostRelease, ALayerThatGoesEndsWhatWasUnderWayOnIt) {
    Pressed p(kToolMove);
    ASSERT_TRUE(p.Document().DeleteLayer(1));
    EXPECT_FALSE(p.View().IsTracking());
    // The button still counts as down, yet the layer that is left must not be carried along.
    p.Send(QEvent::MouseMove, {90, 30}, Qt::LeftButton);
    EXPECT_EQ(p.Layer().offset, QPoint());
}

TEST(LostRelease, AMenuMayOpenOverAToolThatAnswersTheReleaseWithAMessage) {
    struct Talker : CanvasTool {
        using CanvasTool::CanvasTool;
        // A message opens its own event loop in the middle of the release.
        void Release(const CanvasEvent&) override { FrameOf(View()).Tell(u"x"_s); }
    };
    Program p;
    p.Add(NewPicture(300, 200));
    p.frame.activateWindow();
    p.View().SetTool(std::make_unique<Talker>(p.View()));
    p.View().setFocus();
    ASSERT_TRUE(QTest::qWaitFor([&] { return p.View().hasFocus(); }));
    p.Send(QEvent::MouseButtonPress, {30, 30}, Qt::LeftButton);
    Answer({Reply(QMessageBox::Ok)}, [&] {
        QTest::keyClick(&p.View(), Qt::Key_A, Qt::AltModifier);
        Settle();
    });
    EXPECT_FALSE(p.View().IsPressed());
}

TEST(LostRelease, ToolKeysWaitWhileTheButtonIsDown) {
    Pressed p(kToolBrush);
    p.frame.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&p.frame));
    // The key is ignored during the stroke; after the release the same key chooses the move tool.
    QTest::keyClick(&p.View(), Qt::Key_F1, Qt::AltModifier);
    EXPECT_EQ(p.frame.Tools().Current(), kToolBrush);
    p.Send(QEvent::MouseButtonRelease, {60, 30}, Qt::NoButton);
    QTest::keyClick(&p.View(), Qt::Key_F1, Qt::AltModifier);
    EXPECT_EQ(p.frame.Tools().Current(), kToolMove);
}

}  // namespace

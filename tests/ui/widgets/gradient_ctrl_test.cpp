/*
 * Tests a gradient bar by mouse, keys, focus and tooltips, looking at the gradient it holds, the
 * selected index and the signals it sends. Stops are numbered by position, so a stop that passes
 * another changes its index, and the selection has to follow it. The two ends are selected through
 * indices of their own, kStartPeg and kEndPeg. For new stops and colours the control only sends a
 * request, which the tests catch with spies.
 */
#include "ui/widgets/gradient_ctrl.h"

#include <gtest/gtest.h>

#include <QHelpEvent>
#include <QSignalSpy>
#include <QTest>
#include <QToolTip>

using namespace Qt::Literals::StringLiterals;

namespace {

// A pixel for each hundredth, stops at 0.2, 0.5 and 0.8.
class GradientCtrl : public ::testing::Test {
  protected:
    void SetUp() override {
        // The bar is inset by 5 pixels, so hundredth p lies at x = 5 + p; another width would
        // upset At and the bare coordinates in the tests.
        ctrl.resize(111, 48);
        // All stops share one colour, so the colour between them is known without working out a
        // blend.
        for (float position : {0.2f, 0.5f, 0.8f}) ctrl.GetGradient().AddPeg(qRgb(250, 100, 0), position, 0);
        ctrl.show();
    }
    // Where the stop at a position is taken hold of.
    static QPoint At(int percent) { return {5 + percent, 18}; }
    float Position(int index) { return ctrl.GetGradient().GetPeg(index).position; }

    CGradientCtrl ctrl;
    QSignalSpy selected{&ctrl, &CGradientCtrl::SelectionChanged};
    QSignalSpy moved{&ctrl, &CGradientCtrl::Moved};
    QSignalSpy finished{&ctrl, &CGradientCtrl::Finished};
    QSignalSpy changed{&ctrl, &CGradientCtrl::Changed};
};

}  // namespace

TEST_F(GradientCtrl, DragsAStopPastItsNeighbour) {
    // Held 2 pixels beside its middle; the move to 62 therefore gives 0.60, not 0.62.
    QTest::mousePress(&ctrl, Qt::LeftButton, {}, At(20) + QPoint(2, 0));
    EXPECT_EQ(ctrl.GetSelIndex(), 0);
    QTest::mouseMove(&ctrl, At(60) + QPoint(2, 0));
    // At 0.6 the stop has passed the one at 0.5, so it is now index 1, and Moved reports this new
    // index.
    EXPECT_EQ(ctrl.GetSelIndex(), 1);
    EXPECT_NEAR(Position(1), 0.6, 1e-6);  // it does not jump under the pointer
    ASSERT_EQ(moved.count(), 1);
    EXPECT_EQ(moved[0][0].toInt(), 1);
    QTest::mouseMove(&ctrl, At(90) + QPoint(0, 250));  // far away it goes back
    EXPECT_NEAR(Position(0), 0.2, 1e-6);
    // Going back does not end the drag; Finished waits for the release.
    EXPECT_EQ(finished.count(), 0);
    QTest::mouseRelease(&ctrl, Qt::LeftButton, {}, At(90) + QPoint(0, 250));
    EXPECT_EQ(finished.count(), 1);
    EXPECT_EQ(changed.count(), 3);
}

TEST_F(GradientCtrl, ASecondStopCanFollowTheDraggedOne) {
    // As in the levels: the owner moves other stops while one is dragged.
    QObject::connect(&ctrl, &CGradientCtrl::Moved, [this](int index) {
        // Runs inside the drag: the stop moved to 0.3 is still index 0, then the one at 0.5 goes
        // to 0.05 and sorts before it. The dragged stop becomes index 1 without a mouse event of
        // its own. The test on the index keeps this to moves of the first stop.
        if (index == 0) ctrl.GetGradient().SetPeg(1, 0, 0.05f, 0);
    });
    QTest::mousePress(&ctrl, Qt::LeftButton, {}, At(20));
    QTest::mouseMove(&ctrl, At(30));
    EXPECT_EQ(ctrl.GetSelIndex(), 1);
    EXPECT_NEAR(Position(1), 0.3, 1e-6);
}

TEST_F(GradientCtrl, AsksForStopsAndColours) {
    QSignalSpy wanted(&ctrl, &CGradientCtrl::NewPegWanted), edit(&ctrl, &CGradientCtrl::PegEditWanted);
    QTest::mouseDClick(&ctrl, Qt::LeftButton, {}, QPoint(5 + 65, 30));
    ASSERT_EQ(wanted.count(), 1);
    // x = 70 less the inset of 5 gives 65 hundredths.
    EXPECT_NEAR(wanted[0][0].toFloat(), 0.65, 1e-6);
    EXPECT_EQ(wanted[0][1].toUInt(), qRgb(250, 100, 0));
    QTest::mouseDClick(&ctrl, Qt::LeftButton, {}, At(50));  // on a stop as well
    EXPECT_EQ(wanted.count(), 2);

    // An empty place: nothing is asked for, and the stop at 0.5 stays selected from the double
    // click.
    QTest::mouseClick(&ctrl, Qt::RightButton, {}, QPoint(40, 30));
    EXPECT_EQ(edit.count(), 0);
    EXPECT_EQ(ctrl.GetSelIndex(), 1);
    QTest::mouseClick(&ctrl, Qt::RightButton, {}, QPoint(5, 6));
    // Return asks for the selected peg, here the start that the right click has just selected,
    // which makes the second request.
    QTest::keyClick(&ctrl, Qt::Key_Return);
    ASSERT_EQ(edit.count(), 2);
    EXPECT_EQ(edit[1][0].toInt(), CGradient::kStartPeg);
    EXPECT_EQ(moved.count(), 0);
}

TEST_F(GradientCtrl, MovesAndRemovesByKeys) {
    ctrl.SetSelIndex(0);
    // Arrows step by 0.025 and Page keys by 0.1, from 0.2 on: 0.225, 0.325, 0.3, 0.2. The stop
    // stays below its neighbour at 0.5, so its index remains 0. Left at position 0 changes nothing
    // but still counts in the signals below.
    const std::pair<Qt::Key, float> keys[] = {{Qt::Key_Right, 0.225f}, {Qt::Key_PageDown, 0.325f},
                                              {Qt::Key_Up, 0.3f},      {Qt::Key_PageUp, 0.2f},
                                              {Qt::Key_Home, 0},       {Qt::Key_Left, 0}};
    for (const auto& [key, position] : keys) {
        QTest::keyClick(&ctrl, key);
        EXPECT_NEAR(Position(0), position, 1e-6) << key;
    }
    EXPECT_EQ(moved.count(), 6);
    EXPECT_EQ(finished.count(), 6);

    ctrl.SetSelIndex(2);
    // Cleared after the selection, so that only the removals are counted.
    changed.clear();
    // Each removal selects the stop before, and the start once none is left. The fourth Delete
    // meets the start, which cannot be removed, so Changed counts three.
    for (int expected : {1, 0, int{CGradient::kStartPeg}, int{CGradient::kStartPeg}}) {
        QTest::keyClick(&ctrl, Qt::Key_Delete);
        EXPECT_EQ(ctrl.GetSelIndex(), expected);
    }
    EXPECT_EQ(ctrl.GetGradient().GetPegCount(), 0);
    EXPECT_EQ(changed.count(), 3);
}

TEST_F(GradientCtrl, TabVisitsEveryStopAndLeaves) {
    QWidget window;
    QWidget next(&window);
    // Only for this test: the window would delete its child when it goes, but ctrl is a member of
    // the fixture. It has to be taken out again at the end, so the checks between are EXPECT,
    // which do not return early as ASSERT does.
    ctrl.setParent(&window);
    next.setFocusPolicy(Qt::StrongFocus);
    QWidget::setTabOrder(&ctrl, &next);
    window.show();
    // setParent hides a widget, so what SetUp showed has to be shown again.
    ctrl.show();
    next.show();
    // Without an active window hasFocus stays false.
    QApplication::setActiveWindow(&window);
    ctrl.setFocus();
    for (int expected : {int{CGradient::kStartPeg}, 0, 1, 2, int{CGradient::kEndPeg}}) {
        QTest::keyClick(&ctrl, Qt::Key_Tab);
        EXPECT_EQ(ctrl.GetSelIndex(), expected);
    }
    EXPECT_EQ(selected.count(), 5);
    EXPECT_TRUE(ctrl.hasFocus());
    // The end was the last place to visit, so this Tab is passed on to the next widget.
    QTest::keyClick(&ctrl, Qt::Key_Tab);
    EXPECT_TRUE(next.hasFocus());
    ctrl.setParent(nullptr);
}

TEST_F(GradientCtrl, SaysWhatLiesUnderThePointer) {
    // Sends the tooltip event itself instead of waiting for the pointer to rest, then reads the
    // text that QToolTip shows.
    const auto tip = [this](QPoint place) {
        QHelpEvent event(QEvent::ToolTip, place, ctrl.mapToGlobal(place));
        QApplication::sendEvent(&ctrl, &event);
        return QToolTip::text();
    };
    EXPECT_EQ(tip(At(50)), u"Position: 0.50 Colour: R 250 G 100 B 0"_s);
    EXPECT_EQ(tip(QPoint(105, 6)), u"Colour: R 255 G 255 B 255"_s);
    EXPECT_EQ(tip(QPoint(40, 30)), u"Double Click to Add a New Peg"_s);
    ctrl.SetTooltipTemplate(u"\n&HEXR&HEXG&HEXB && &FLOATR"_s);
    // 250, 100, 0 is FA6400 in hex and 250 / 255 gives 0.980. A doubled & stands for one, and the
    // line break at the start does not show.
    EXPECT_EQ(tip(At(50)), u"FA6400 & 0.980"_s);
}

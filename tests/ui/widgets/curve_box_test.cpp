/*
 * Drives a curve editor with simulated mouse and keys and checks that its points, the table made
 * from them and its signals agree. The fixture shows a fresh box for each test and turns levels
 * into widget pixels. Points are compared as QPoint(output, input), the other way round from At: a
 * drag to At(60, 100) leaves the point {100, 60}.
 */
#include "ui/widgets/curve_box.h"

#include <gtest/gtest.h>

#include <QSignalSpy>
#include <QTest>

namespace {

using Points = std::vector<QPoint>;

class CurveBoxTest : public ::testing::Test {
  protected:
    void SetUp() override {
        // At counts on this layout: without the ramps and at the hinted size, the plot begins 7
        // pixels in and a level takes one pixel.
        box.ShowRamps(false);
        box.resize(box.sizeHint());
        box.show();
    }
    // Input runs to the right, output upwards.
    static QPoint At(int input, int output) { return {7 + input, 7 + 255 - output}; }
    void Drag(QPoint from, QPoint to) {
        QTest::mousePress(&box, Qt::LeftButton, {}, from);
        QTest::mouseMove(&box, to);
        QTest::mouseRelease(&box, Qt::LeftButton, {}, to);
    }

    // Stands before the spies, which take its address: members are built in this order and
    // destroyed in reverse.
    CurveBox box;
    QSignalSpy moved{&box, &CurveBox::Moved};
    QSignalSpy finished{&box, &CurveBox::Finished};
};

}  // namespace

TEST_F(CurveBoxTest, PointsAreClickedInDraggedAndRemoved) {
    Drag(At(64, 64), At(60, 100));
    EXPECT_EQ(box.Curve().Points(), (Points{{0, 0}, {100, 60}, {127, 127}, {255, 255}}));
    EXPECT_GT(box.Table()[60], 70);
    EXPECT_EQ(finished.count(), 1);
    // The hold is 3 right of and 2 above the point, and that offset is kept: a release at (63,
    // 112) leaves it at input 60, output 110.
    Drag(At(63, 102), At(63, 112));  // taken hold of beside its middle
    EXPECT_EQ(box.Curve().Points()[1], QPoint(110, 60));
    Drag(At(200, 40), At(100, 40));  // nothing there
    Drag(At(0, 0), At(0, 90));       // an end stays; the click made a point beside it
    EXPECT_EQ(box.Curve().Points().front(), QPoint(0, 0));
    EXPECT_EQ(finished.count(), 4);

    box.SetCurve(ControlCurve());
    QTest::mouseClick(&box, Qt::RightButton, {}, At(0, 0));
    EXPECT_EQ(box.Curve().Points().size(), 3u);
    QTest::mouseClick(&box, Qt::RightButton, {}, At(127, 127));
    EXPECT_EQ(box.Curve().Points(), (Points{{0, 0}, {255, 255}}));
    // Only one more than before: SetCurve and the refused removal of an end do not count.
    EXPECT_EQ(finished.count(), 5);
}

TEST_F(CurveBoxTest, EndsMoveWhenAskedFor) {
    box.SetHand(CurveBox::Hand::Start);
    QTest::mouseClick(&box, Qt::LeftButton, {}, At(40, 30));
    box.SetHand(CurveBox::Hand::End);
    // Output 900 lies far above the widget and is held to 255.
    Drag(At(200, 200), At(220, 900));
    EXPECT_EQ(box.Curve().Points(), (Points{{30, 40}, {127, 127}, {255, 220}}));
    EXPECT_EQ(box.Table()[0], 30);
    EXPECT_EQ(box.Table()[255], 255);
}

TEST_F(CurveBoxTest, ADrawnTableLastsUntilThePointsAreTouched) {
    box.SetHand(CurveBox::Hand::Draw);
    Drag(At(100, 200), At(255, 200));
    // The mouse is seen only at 100 and 255, so the levels between have to be filled in.
    for (int level = 100; level < 256; ++level) ASSERT_EQ(box.Table()[level], 200) << level;
    EXPECT_EQ(box.Table()[99], 99);
    EXPECT_EQ(finished.count(), 1);
    box.SetHand(CurveBox::Hand::Points);
    EXPECT_EQ(box.Table()[150], 200);
    // The click lands on a point that exists, so no point changes, yet the table is made anew from
    // the points.
    QTest::mouseClick(&box, Qt::LeftButton, {}, At(127, 127));
    EXPECT_EQ(box.Table()[150], 150);
}

TEST_F(CurveBoxTest, WorksByKeys) {
    QTest::keyClick(&box, Qt::Key_PageUp);
    EXPECT_EQ(box.SelectedPoint(), 1);
    // Shift makes the step 10, so output goes from 127 to 137; Left then takes input from 127 to
    // 126.
    QTest::keyClick(&box, Qt::Key_Up, Qt::ShiftModifier);
    QTest::keyClick(&box, Qt::Key_Left);
    EXPECT_EQ(box.Curve().Points()[1], QPoint(137, 126));
    EXPECT_EQ(moved.count(), 2);
    EXPECT_EQ(finished.count(), 2);
    QTest::keyClick(&box, Qt::Key_Insert);
    EXPECT_EQ(box.Curve().Points().size(), 4u);
    EXPECT_EQ(box.SelectedPoint(), 2);
    QTest::keyClick(&box, Qt::Key_Delete);
    // Only the inserted point goes; this second Delete removes nothing.
    QTest::keyClick(&box, Qt::Key_Delete);
    EXPECT_EQ(box.Curve().Points(), (Points{{0, 0}, {137, 126}, {255, 255}}));
}

TEST_F(CurveBoxTest, SaysWhereThePointerIs) {
    QSignalSpy pointed(&box, &CurveBox::Pointed), away(&box, &CurveBox::PointedAway);
    QTest::mouseMove(&box, At(255, 3));
    ASSERT_EQ(pointed.count(), 1);
    EXPECT_EQ(pointed[0][0].toInt(), 255);
    EXPECT_EQ(pointed[0][1].toInt(), 3);
    QTest::mouseMove(&box, QPoint(2, 100));
    EXPECT_EQ(away.count(), 1);
}

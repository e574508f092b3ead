/*
 * Tests a dial whose angle counts clockwise from the top in whole degrees, 0 to 359. Keys turn it
 * in steps from the angle shown, each a finished change of its own. The mouse turns it by the
 * direction from the centre, with Moved on the way and Finished once at the release.
 */
#include "ui/widgets/radial_ctrl.h"

#include <gtest/gtest.h>

#include <QSignalSpy>
#include <QTest>

TEST(RadialCtrl, TurnsByKeysFromTheAngleThatItShows) {
    CRadialCtrl dial;
    EXPECT_EQ(dial.GetAngle(), 90);
    dial.SetAngle(-1);
    EXPECT_EQ(dial.GetAngle(), 359);
    dial.SetAngle(45);
    QSignalSpy moved(&dial, &CRadialCtrl::Moved), finished(&dial, &CRadialCtrl::Finished);
    // Arrows turn by 1 and Page keys by 45, round through 0: Down takes 0 to 359, and PageUp makes
    // 404 of it, which is 44.
    const std::pair<Qt::Key, int> keys[] = {
        {Qt::Key_Up, 46},     {Qt::Key_Left, 45},  {Qt::Key_PageDown, 0}, {Qt::Key_Down, 359},
        {Qt::Key_PageUp, 44}, {Qt::Key_Right, 45}, {Qt::Key_Home, 0},
    };
    for (const auto& [key, angle] : keys) {
        QTest::keyClick(&dial, key);
        EXPECT_EQ(dial.GetAngle(), angle) << key;
    }
    EXPECT_EQ(moved.count(), 7);
    EXPECT_EQ(finished.count(), 7);
}

TEST(RadialCtrl, FollowsTheMouse) {
    CRadialCtrl dial;
    dial.ShowValueBox(true);
    dial.resize(dial.sizeHint());
    dial.show();
    // The middle of the dial at the hinted size; the places below count from here.
    const QPoint centre(26, 26);
    QSignalSpy moved(&dial, &CRadialCtrl::Moved), finished(&dial, &CRadialCtrl::Finished);
    // Straight below the centre would be 180, so the unchanged 90 shows that the press was not
    // taken as an angle.
    QTest::mousePress(&dial, Qt::LeftButton, {}, centre + QPoint(0, 10));
    EXPECT_EQ(dial.GetAngle(), 90);  // a press alone turns nothing
    // y grows downwards, so (12, -12) is up to the right, 45 degrees. Distance plays no part: (0,
    // 200) is far off the dial and still gives 180.
    const std::pair<QPoint, int> places[] = {{{12, -12}, 45},  {{0, -9}, 0},    {{-12, -12}, 315},
                                             {{-12, 12}, 225}, {{0, 200}, 180}, {{12, 12}, 135}};
    for (const auto& [place, angle] : places) {
        QTest::mouseMove(&dial, centre + place);
        EXPECT_EQ(dial.GetAngle(), angle);
    }
    EXPECT_EQ(finished.count(), 0);
    QTest::mouseRelease(&dial, Qt::LeftButton, {}, centre + QPoint(12, 12));
    EXPECT_EQ(moved.count(), 6);
    ASSERT_EQ(finished.count(), 1);
    EXPECT_EQ(finished[0][0].toInt(), 135);
}

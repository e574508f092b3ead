/*
 * Checks angles, distances and polygon corners in screen coordinates, where y grows downwards.
 */
#include "core/base/geometry.h"

#include <gtest/gtest.h>

#include <QPoint>

TEST(Geometry, AnglesRunCounterClockwiseOnTheScreen) {
    const struct {
        QPoint to;
        double angle;
    } cases[] = {{{0, 0}, 0},   {{10, 0}, 0},    {{0, -10}, 90}, {{-10, 0}, 180}, {{0, 10}, 270},
                 {{7, -7}, 45}, {{-7, -7}, 135}, {{-7, 7}, 225}, {{7, 7}, 315}};
    for (const auto& c : cases)
        EXPECT_NEAR(GetAngle(c.to + QPoint(3, 4), QPoint(3, 4)), c.angle, 1e-5)
            << c.to.x() << ',' << c.to.y();
    // The cast would turn 44.99999 into 44, which the tolerance above lets through.
    EXPECT_EQ(static_cast<int>(GetAngle(QPoint(7, -7), QPoint())), 45);
}

TEST(Geometry, DistancesTruncateOrRound) {
    EXPECT_EQ(GetDistance(QPoint(0, 0), QPoint(3, 4)), 5);
    EXPECT_EQ(GetDistance(QPoint(0, 0), QPoint(-2, 2)), 2);
    EXPECT_EQ(PointDistance(QPoint(0, 0), QPoint(-2, 2)), 3);
    // Each square is 3,600,000,000, more than a 32-bit int holds.
    EXPECT_EQ(GetDistance(QPoint(0, 0), QPoint(60000, 60000)), 84852);
}

TEST(Geometry, ARegularPolygonEndsAtItsGivenCorner) {
    // The corners go round the origin, and the given one comes last, not first.
    EXPECT_EQ(RegularPolygon({50, 0}, 4), QPolygonF({{0, 50}, {-50, 0}, {0, -50}, {50, 0}}));
}

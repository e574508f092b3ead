/*
 * The tests pin down the integer geometry of outlines, walks and rays: how many points come out,
 * in which order, and which way fractions are cut.
 */
#include "core/base/ray_fan.h"

#include <gtest/gtest.h>

TEST(EllipseOutline, HasCloserPointsWhenItIsSmall) {
    const struct {
        int radius;
        size_t points;
        // Radius 50 has 83 points, and the first fits one step of 360 / 83 degrees: 49.86 and 3.78
        // are cut to 49 and 3.
        QPoint first;
    } cases[] = {{0, 1, {100, 100}}, {3, 50, {102, 100}}, {20, 67, {119, 101}}, {50, 83, {149, 103}}};
    for (const auto& c : cases) {
        const auto outline = EllipseOutline({100, 100}, c.radius, c.radius);
        ASSERT_EQ(outline.size(), c.points) << c.radius;
        EXPECT_EQ(outline.front(), c.first) << c.radius;
    }
}

TEST(EllipseOutline, ArcsPassThroughZeroAndTurnWithTheEllipse) {
    // Going from 300 through 0 to 60 keeps x near 125 or more; the other way round would reach 50.
    for (QPoint point : EllipseOutline({100, 100}, 50, 50, 0, 300, 60)) EXPECT_GT(point.x(), 118);
    for (QPoint point : EllipseOutline({100, 100}, 50, 50, 90, 300, 60)) EXPECT_GT(point.y(), 118);
}

TEST(Walk, TruncatesTowardsItsStart) {
    std::vector<QPoint> seen;
    const auto note = [&](QPoint pixel, int) { seen.push_back(pixel); };
    ForEachStep(Walk({0, 0}, {3, -2}), WalkEnd::Included, note);
    // There are |3| + |-2| = 5 steps. Step 2 is at (1.2, -0.8), which is cut to (1, 0).
    EXPECT_EQ(seen, (std::vector<QPoint>{{0, 0}, {0, 0}, {1, 0}, {1, -1}, {2, -1}, {3, -2}}));

    seen.clear();
    ForEachStep(Walk({4, 4}, {4, 4}), WalkEnd::Excluded, note);
    ForEachStep(Walk({5, 5}, {5, 5}), WalkEnd::Included, note);
    EXPECT_EQ(seen, (std::vector<QPoint>{{5, 5}}));
}

TEST(RayFan, ReachesEveryPixelOfTheOutline) {
    const QPoint square[] = {{0, 0}, {4, 0}, {4, 4}, {0, 4}};
    const auto rays = [&](OutlineEnds ends, WalkEnd end) {
        int count = 0;
        ForEachRay({2, 2}, square, ends, end, [&](const Walk& ray) { count += ray.From() == QPoint(2, 2); });
        return count;
    };
    EXPECT_EQ(rays(OutlineEnds::Closed, WalkEnd::Excluded), 16);
    // Three sides with both ends make 3 * 5 rays, the inner corners twice; four sides without
    // their ends make 4 * 4.
    EXPECT_EQ(rays(OutlineEnds::Open, WalkEnd::Included), 15);
}

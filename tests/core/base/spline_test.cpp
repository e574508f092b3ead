/*
 * The tests follow a curve from its control points to a table of 256 levels. The spline gives
 * points along a smooth line; the control curve turns them into a table, where y is the level that
 * goes in and x the level that comes out. Loose ends of such a table are then taken in by a
 * separate step, which needs the curve's own ends. Many checks compare neighbouring levels or
 * neighbouring drags, because a visible leap is what must not happen.
 */
#include "core/base/spline_curve.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "core/base/control_curve.h"
#include "core/base/geometry.h"

namespace {

using Points = std::vector<QPoint>;

std::array<uchar, 256> Identity() {
    std::array<uchar, 256> table;
    for (int i = 0; i < 256; ++i) table[i] = static_cast<uchar>(i);
    return table;
}

}  // namespace

TEST(SplineCurve, RunsSmoothlyThroughItsPoints) {
    const Points curve = CSplineCurve(Points{{0, 0}, {128, 64}, {255, 255}}).Generate();
    // The counts fit one step for four pixels of the longer side: 128 / 4 = 32 steps give 33
    // points, and 191 / 4 = 47 steps give 48. The joint is in both parts, hence at 32 and at 33.
    ASSERT_EQ(curve.size(), 81u);
    EXPECT_EQ(curve.front(), QPoint(0, 0));
    EXPECT_EQ(curve[32], QPoint(128, 64));
    EXPECT_EQ(curve[33], QPoint(128, 64));
    EXPECT_EQ(curve.back(), QPoint(255, 255));
    // No corner at the joint: the steps before and after it go the same way.
    const QPoint in = curve[32] - curve[28], out = curve[37] - curve[33];
    EXPECT_NEAR(VectorAngle(in.x(), in.y()), VectorAngle(out.x(), out.y()), 8);

    for (QPoint p : CSplineCurve(Points{{10, 20}, {50, 30}}).Generate())
        EXPECT_NEAR(p.y(), 20 + (p.x() - 10) / 4.0, 1) << p.x();
}

TEST(SplineCurve, TakesRepeatedAndMissingPoints) {
    const Points once{{0, 0}, {100, 40}, {200, 200}};
    const Points twice{{0, 0}, {0, 0}, {100, 40}, {100, 40}, {100, 40}, {200, 200}, {200, 200}};
    // Repeated points must be dropped before the curve is worked out, as they have no direction
    // between them.
    EXPECT_EQ(CSplineCurve(twice).Generate(), CSplineCurve(once).Generate());
    EXPECT_EQ(CSplineCurve(Points{{7, 8}, {7, 8}}).Generate(), (Points{{7, 8}}));
    EXPECT_TRUE(CSplineCurve(Points()).Generate().empty());
}

TEST(ControlCurve, MakesATableOfLevels) {
    // The middle point may lie beside the exact centre, the last one beyond 255, and no points at
    // all mean a table that changes nothing.
    for (const Points& straight :
         {Points{{0, 0}, {127, 127}, {255, 255}}, Points{{0, 0}, {128, 128}, {255, 255}},
          Points{{0, 0}, {130, 130}, {260, 260}}, Points{}})
        EXPECT_EQ(ControlCurve(straight).Table(), Identity());

    // Ends moved inwards: the levels beside the curve take its ends.
    const auto shorter = ControlCurve({{100, 50}, {180, 130}}).Table();
    EXPECT_EQ(shorter[0], 100);
    // Level 90 lies 40 above the lower end at 50, so it becomes 100 + 40.
    EXPECT_EQ(shorter[90], 140);
    EXPECT_EQ(shorter[255], 180);

    // However long the curve is, each level gets what is drawn at it.
    const auto step = ControlCurve({{0, 100}, {255, 101}}).Table();
    EXPECT_EQ(step[100], 0);
    EXPECT_EQ(step[101], 255);
    const auto steep = ControlCurve({{0, 0}, {250, 128}}).Table();
    EXPECT_NEAR(steep[64], 125, 1);
    EXPECT_EQ(steep[128], 250);
    EXPECT_EQ(steep[255], 250);
    const auto bent = ControlCurve({{0, 0}, {180, 80}, {255, 255}}).Table();
    EXPECT_NEAR(bent[80], 180, 1);
    EXPECT_EQ(bent[0], 0);
    EXPECT_EQ(bent[255], 255);
    EXPECT_TRUE(std::is_sorted(bent.begin(), bent.end()));

    const auto point = ControlCurve({{9, 9}, {9, 9}}).Table();
    // Two equal points have no height; the result must be the same as for a curve one level high.
    EXPECT_EQ(point, (ControlCurve({{9, 9}, {9, 10}}).Table()));
}

TEST(ControlCurve, ALooseEndIsTakenIn) {
    // What levels 0, 1 and 8 become, how far the next point is, and what level 0 is afterwards.
    const std::array<int, 5> cases[] = {{0, 60, 67, 0, 60},      {0, 60, 67, 16, 60}, {0, 60, 67, 22, 30},
                                        {0, 60, 67, 28, 0},      {0, 32, 39, 0, 16},  {0, 16, 23, 0, 0},
                                        {200, 130, 137, 0, 130}, {9, 9, 9, 0, 9},     {0, 30, 240, 0, 0}};
    for (const auto& [end, next, further, gap, taken] : cases) {
        std::array<uchar, 256> table = Identity();
        table[0] = end, table[1] = next, table[8] = further;
        // The upper end is the lower one mirrored, so that both are tested by the same numbers.
        table[255] = 255 - end, table[254] = 255 - next, table[247] = 255 - further;
        TakeInLooseEnds(table, {{{0, gap}, {255, gap}}});
        EXPECT_EQ(table[0], taken) << end << ", " << next;
        EXPECT_NEAR(table[255], 255 - taken, 1) << end << ", " << next;
    }
}

// Pencil on paper: the notes get darker, the paper stays white and its grain fine.
TEST(ControlCurve, ADragFarFromTheEndLeavesAnEvenWayToIt) {
    const auto tableWith = [](QPoint point, int white = 255) {
        const ControlCurve curve({{0, 0}, {127, 127}, point, {255, white}});
        std::array<uchar, 256> table = curve.Table();
        TakeInLooseEnds(table, curve.Ends());
        EXPECT_EQ(table[255], 255);
        // The level that the user drags must keep its value; only the way from it to the end may
        // be changed.
        EXPECT_EQ(table[point.y()], curve.Table()[point.y()]);
        return table;
    };
    const auto dark = tableWith({40, 225});
    // From 233 to 255 there are 22 steps, so each should take a 22nd of what is left to white.
    for (int level = 233; level < 255; ++level)
        EXPECT_NEAR(dark[level + 1] - dark[level], (255 - dark[233]) / 22.0, 1) << level;
    // Close to the end, which then follows the point: no step between two levels stands out.
    for (int gap = 17; gap < 28; ++gap) {
        const ControlCurve curve({{0, 0}, {127, 127}, {40, 255 - gap}, {255, 255}});
        std::array<uchar, 256> table = curve.Table();
        TakeInLooseEnds(table, curve.Ends());
        for (int level = 255 - gap; level < 255; ++level)
            EXPECT_LE(table[level + 1] - table[level], 12) << gap << ", " << level;
    }
    // No pixel of a drag makes the picture leap, and no step of the white end.
    for (int white = 255; white > 240; --white) {
        // Two tables that are one pixel of dragging apart are compared, level by level.
        const auto before = tableWith({60, 225}, white), after = tableWith({60, 225}, white - 1);
        for (int level = 0; level < 256; ++level) EXPECT_NEAR(after[level], before[level], 24) << white;
    }
    for (const int input : {210, 215, 225})
        for (int output = 0; output < 200; ++output) {
            const auto before = tableWith({output, input});
            for (const auto& after : {tableWith({output + 1, input}), tableWith({output, input + 1})})
                for (int level = 230; level < 256; ++level)
                    EXPECT_NEAR(after[level], before[level], 24) << input << ':' << output << ", " << level;
        }
}

TEST(ControlCurve, IsShapedByClicks) {
    ControlCurve curve({{0, 0}, {127, 127}, {255, 255}});
    // A click 3 and 7 pixels off still hits, while one 9 pixels off misses.
    EXPECT_EQ(curve.HitTestPoint({130, 120}), 1);
    EXPECT_EQ(curve.HitTestPoint({136, 127}), -1);
    EXPECT_EQ(curve.InsertPoint({60, 90}), -1);  // beside the curve
    EXPECT_EQ(curve.InsertPoint({60, 62}), 1);
    EXPECT_EQ(curve.InsertPoint({255, 255}), -1);  // nothing goes behind an end
    // This goes between the end and (60, 62), which moves on to index 2.
    EXPECT_EQ(curve.InsertPoint({4, 4}), 1);
    EXPECT_EQ(curve.HitTestPoint({4, 4}), 1);  // the end is within reach too, but further off
    // The ends can't be removed, so a curve keeps at least two points.
    EXPECT_FALSE(curve.RemovePoint(0));
    EXPECT_FALSE(curve.RemovePoint(curve.LastPoint()));
    EXPECT_TRUE(curve.RemovePoint(1));
    EXPECT_EQ(curve.Points(), (Points{{0, 0}, {60, 62}, {127, 127}, {255, 255}}));
}

TEST(ControlCurve, TracesEveryPixelOfALargerSquare) {
    const Points trace = ControlCurve({{4, 4}, {152, 152}, {300, 300}}).Trace();
    EXPECT_EQ(trace.front(), QPoint(4, 4));
    EXPECT_EQ(trace.back(), QPoint(300, 300));
    // The first point is compared with itself, as it has none before it.
    for (size_t i = 0; i < trace.size(); ++i) {
        EXPECT_EQ(trace[i].x(), trace[i].y());
        EXPECT_LE(trace[i].x() - trace[i > 0 ? i - 1 : 0].x(), 1);
    }
}

TEST(ControlCurve, DrawsWithoutGaps) {
    auto table = Identity();
    DrawIntoTable(table, {200, 10}, {100, 60});
    EXPECT_EQ(table[9], 9);
    EXPECT_NEAR(table[10], 200, 2);
    // Level 35 is halfway from 10 to 60, so it gets the middle of 200 and 100. Both ends are
    // drawn, but 9 and 61 keep their values.
    EXPECT_NEAR(table[35], 150, 2);
    EXPECT_EQ(table[60], 100);
    EXPECT_EQ(table[61], 61);
    // Outputs and levels beyond 255 may be passed in, since a drag can leave the square.
    DrawIntoTable(table, {300, 250}, {300, 400});
    EXPECT_EQ(table[249], 249);
    EXPECT_EQ(table[255], 255);
}

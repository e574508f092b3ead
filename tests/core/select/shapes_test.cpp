/*
 * Checks the pixel masks made from rectangles, ellipses and polygons, and the number of points in
 * ellipse outlines. Small masks are compared as text, with rows split by slashes and # for a
 * selected pixel, larger ones by mirroring or counting. The bounds passed along cut off what lies
 * beyond them.
 */
#include "core/select/shapes.h"

#include "core/base/ray_fan.h"
#include "drawn_mask.h"

TEST(Shapes, EllipsesAreEvenAtEverySize) {
    const QRect bounds(-50, -50, 200, 200);
    EXPECT_EQ(Drawn(EllipseMask(QRect(0, 0, 4, 4), bounds)), ".##./####/####/.##.");
    EXPECT_EQ(Drawn(EllipseMask(QRect(0, 0, 5, 3), bounds)), ".###./#####/.###.");
    for (int w = 1; w <= 24; ++w)
        for (int h = 1; h <= 24; ++h) {
            // The mask counts from its own corner, not from (3, 4), so column x mirrors to w - 1 -
            // x.
            const CMaskBitmap mask = EllipseMask(QRect(3, 4, w, h), bounds);
            for (int y = 0; y < h; ++y)
                for (int x = 0; x < w; ++x) {
                    ASSERT_EQ(mask.GetPixel(x, y), mask.GetPixel(w - 1 - x, y)) << w << " x " << h;
                    ASSERT_EQ(mask.GetPixel(x, y), mask.GetPixel(x, h - 1 - y)) << w << " x " << h;
                }
        }
}

TEST(Shapes, PolygonsGoThroughPixelCorners) {
    const QRect bounds(-50, -50, 200, 200);
    EXPECT_EQ(Drawn(PolygonMask({{0, 0}, {2, 0}, {2, 2}, {0, 2}}, bounds)), "##/##");
    // A pixel centre on the diagonal counts only where the shape lies to its right. Here it lies
    // to the left, so row 0 is empty.
    EXPECT_EQ(Drawn(PolygonMask({{0, 0}, {4, 4}, {0, 4}}, bounds)), "..../#.../##../###.");
    // A bow tie, and a square inside a square drawn the same way round.
    EXPECT_EQ(Drawn(PolygonMask({{0, 0}, {4, 4}, {4, 0}, {0, 4}}, bounds)), "...#/#.##/#.##/...#");
    // The steps between the two rings cancel out. The inner square is wound twice, so only the
    // odd-even rule leaves it empty.
    const std::vector<QPoint> rings = {{0, 0}, {4, 0}, {4, 4}, {0, 4}, {0, 0},
                                       {1, 1}, {3, 1}, {3, 3}, {1, 3}, {1, 1}};
    EXPECT_EQ(Drawn(PolygonMask(rings, bounds)), "####/####/####/####");
    EXPECT_EQ(Drawn(PolygonMask(rings, bounds, Qt::OddEvenFill)), "####/#..#/#..#/####");
    EXPECT_FALSE(PolygonMask({{0, 0}, {4, 4}}, bounds).IsValid());
    EXPECT_FALSE(PolygonMask({{0, 0}, {4, 0}, {8, 0}}, bounds).IsValid());
}

TEST(Shapes, NothingReachesBeyondTheBounds) {
    const QRect bounds(-10, -10, 30, 30);
    const QRect huge(-1000000, -1000000, 2000000, 2000000);
    const std::vector<QPoint> outline = {
        {-1000000, -1000000}, {1000000, -1000000}, {1000000, 1000000}, {-1000000, 1000000}};
    for (const CMaskBitmap& mask :
         {RectMask(huge, bounds), EllipseMask(huge, bounds), PolygonMask(outline, bounds)}) {
        EXPECT_EQ(mask.GetRect(), bounds);
        EXPECT_EQ(Selected(mask), 900);
    }
    EXPECT_FALSE(RectMask(QRect(40, 40, 5, 5), bounds).IsValid());
}

TEST(Shapes, EllipseOutlinesHaveAKnownNumberOfPoints) {
    // The count drops at some radii: 83 points at 5, but 26 at 6.
    const std::pair<int, size_t> cases[] = {{1, 17},  {2, 34},  {5, 83},  {6, 26},
                                            {24, 80}, {25, 83}, {26, 44}, {49, 82}};
    for (const auto& [radius, count] : cases)
        EXPECT_EQ(EllipseOutline({50, 50}, radius, radius).size(), count) << radius;
}

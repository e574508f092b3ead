/*
 * Checks the frame with nine handles that scales, rotates or distorts a selection. A frame is made
 * from a selection, takes Press, Drag and Release in that order, and writes its result into the
 * selection passed to Release. It keeps the shape it started with, so repeated releases do not
 * build on each other's results. Expected shapes come from plain arithmetic, from Rotate or from
 * PolygonMask, and the later tests push the handles into folds, single points and far distances.
 */
#include "core/select/selection_transform.h"

#include <cmath>

#include "core/select/masked.h"
#include "core/select/shapes.h"
#include "drawn_mask.h"

namespace {

using Kind = SelectionTransform::Kind;

const QRect kBounds(-500, -500, 1500, 1500);

CObjSelect Rectangle(const QRect& rect) {
    CObjSelect selection;
    selection.SelectRect(rect, Combine::New, kBounds);
    return selection;
}

// Something without any symmetry.
CObjSelect Shape(int width, int height) {
    CObjSelect selection;
    EXPECT_TRUE(selection.SelectPolygon(
        {{20, 30}, {20 + width, 30}, {20 + width / 2, 30 + height / 3}, {20, 30 + height}}, Combine::New,
        kBounds));
    return selection;
}

}  // namespace

TEST(SelectionTransform, PlacesNineHandles) {
    const SelectionTransform frame(Rectangle(QRect(10, 20, 101, 51)), Kind::Scale, kBounds);
    // The last handle sits on the last pixel, 10 + 101 - 1 = 110. Handles are numbered down each
    // column: 0 to 2 on the left, 4 in the middle, 8 at the bottom right.
    const int xs[] = {10, 60, 110}, ys[] = {20, 45, 70};
    for (int i = 0; i < 9; ++i) EXPECT_EQ(frame.Handles()[i], QPoint(xs[i / 3], ys[i % 3])) << i;
    EXPECT_EQ(frame.HitTest({62, 30}), 3 + 0);
    EXPECT_EQ(frame.HitTest({85, 45}), -1);
    // The point is 25 away from handles 4 and 7 alike; the lower number wins.
    EXPECT_EQ(frame.HitTest({85, 45}, 40), 4);
    // In a small frame the nearest handle counts, not the first one in reach.
    EXPECT_EQ(SelectionTransform(Rectangle(QRect(0, 0, 20, 20)), Kind::Scale, kBounds).HitTest({19, 19}), 8);
}

TEST(SelectionTransform, Scales) {
    struct Case {
        int handle;
        QPoint by;
        QRect place;
    };
    const QRect before(10, 10, 101, 50);
    // Handle 8 goes from x = 110 to 130, and the width becomes 130 - 10 = 120. Handles in the
    // middle of a side move that side alone, and the centre moves nothing. In the last case the
    // left side passes the right one: it lands on 210, and 210 - 111 leaves 99 columns.
    const Case cases[] = {
        {8, {20, 10}, {10, 10, 120, 60}}, {0, {-5, 5}, {5, 15, 106, 45}}, {3, {9, -10}, {10, 0, 101, 60}},
        {7, {-50, 30}, {10, 10, 50, 50}}, {4, {30, 30}, before},          {-1, {30, 30}, before},
        {1, {200, 0}, {111, 10, 99, 50}}};
    for (const Case& c : cases) {
        CObjSelect selection = Rectangle(before);
        SelectionTransform frame(selection, Kind::Scale, kBounds);
        const QPoint from = c.handle < 0 ? QPoint(300, 300) : frame.Handles()[c.handle];
        frame.Press(from);
        // A stop on the way must leave no trace: the drag counts from where it was pressed, not
        // from the last position.
        frame.Drag(from + c.by / 2);
        frame.Drag(from + c.by);
        frame.Release(selection);
        EXPECT_EQ(selection.GetRect(), c.place) << c.handle;
        EXPECT_EQ(Selected(selection), c.place.width() * c.place.height()) << c.handle;
    }
    // Pressed flat, the selection stays as it was.
    CObjSelect selection = Rectangle(before);
    SelectionTransform frame(selection, Kind::Scale, kBounds);
    frame.Press({10, 10});
    // Brings the left side to 111, just past the last column, so the width is 0.
    frame.Drag({111, 10});
    frame.Release(selection);
    EXPECT_EQ(selection.GetRect(), before);
}

TEST(SelectionTransform, Rotates) {
    struct Case {
        double start, end;  // degrees against the clock, as seen from the centre
        int clockwise;
    };
    // Dragging against the clock by 90 equals turning clockwise by 270. From 350 to 20 the stop
    // between is at 185, on the far side, and still only the start and the end count.
    for (const Case& c : {Case{0, 90, 270}, {0, -30, 30}, {350, 20, 330}, {45, 45, 0}, {10, 190, 180}}) {
        const CObjSelect before = Shape(120, 80);
        SelectionTransform frame(before, Kind::Rotate, kBounds);
        const QPoint centre = frame.Handles()[4];
        const auto at = [&](double degrees) {
            const double a = degrees * std::acos(-1) / 180;
            // The sine is negated because y grows downwards. At a distance of 400, rounding to
            // whole pixels shifts the angle by about a tenth of a degree at most.
            return centre + QPointF(400 * std::cos(a), -400 * std::sin(a)).toPoint();
        };
        CObjSelect selection = before;
        frame.Press(at(c.start));
        frame.Drag(at((c.start + c.end) / 2));
        frame.Drag(at(c.end));
        frame.Release(selection);
        CObjSelect expected = before;
        expected.Rotate(c.clockwise);
        EXPECT_EQ(selection.GetRect(), expected.GetRect()) << c.end;
        EXPECT_EQ(selection.Image(), expected.Image()) << c.end;
    }
}

TEST(SelectionTransform, TurnsAboutTheMiddleOfTheFrame) {
    // A triangle: its frame's middle stays, not the middle of what it has become.
    CObjSelect selection;
    ASSERT_TRUE(selection.SelectPolygon({{0, 0}, {100, 100}, {0, 100}}, Combine::New, kBounds));
    selection.Rotate(45);
    // The middle is (50, 50). The corner (0, 0) turns to about (50, -21), (0, 100) to (-21, 50)
    // and (100, 100) to (50, 121); the points tested lie just inside. The long side now stands
    // upright at x = 50, so (55, 50) is outside.
    EXPECT_TRUE(selection.HitTest({48, -16}));
    EXPECT_TRUE(selection.HitTest({-18, 50}));
    EXPECT_TRUE(selection.HitTest({48, 117}));
    EXPECT_FALSE(selection.HitTest({55, 50}));
    // A softened edge turns with the rest.
    CObjSelect soft = Rectangle(QRect(0, 0, 40, 40));
    ASSERT_TRUE(soft.Feather(10));
    const CMaskBitmap before = soft;
    soft.Rotate(180);
    EXPECT_EQ(soft.GetRect(), QRect(0, 0, 40, 40));
    // Half a turn takes (x, y) to (39 - x, 39 - y).
    EXPECT_EQ(soft.GetPixel(39, 20), before.GetPixel(0, 19));
}

TEST(SelectionTransform, AnUntouchedFrameChangesNothing) {
    // Odd, even and very thin sizes, as any resampling or rounding of the middle would show in one
    // of them.
    for (const Kind kind : {Kind::Rotate, Kind::Scale, Kind::Lines, Kind::Curves})
        for (const QSize size : {QSize(100, 60), QSize(101, 59), QSize(7, 5), QSize(333, 3)}) {
            CObjSelect selection = Shape(size.width(), size.height());
            const CObjSelect before = selection;
            SelectionTransform frame(selection, kind, kBounds);
            frame.Press(frame.Handles()[8]);
            frame.Release(selection);
            EXPECT_EQ(selection.GetRect(), before.GetRect())
                << static_cast<int>(kind) << ", " << size.width();
            EXPECT_EQ(selection.Image(), before.Image()) << static_cast<int>(kind) << ", " << size.width();
        }
}

TEST(SelectionTransform, DistortsByLines) {
    CObjSelect selection = Rectangle(QRect(100, 100, 100, 100));
    SelectionTransform frame(selection, Kind::Lines, kBounds);
    const auto drag = [&](int handle, QPoint to) {
        frame.Press(frame.Handles()[handle]);
        frame.Drag(to);
        frame.Release(selection);
    };
    // The corner, and the middles of the sides with it: a square becomes the polygon through the handles,
    // without a hole wherever its four quarters meet.
    drag(0, {40, 60});
    drag(1, {70, 140});
    drag(3, {160, 110});
    drag(4, {130, 120});
    // Runs round the outside through the moved handles 0, 3 and 1 and the three corners left in
    // place. Handle 4 stays inside and must not show.
    const CMaskBitmap expected =
        PolygonMask({{40, 60}, {160, 110}, {200, 100}, {200, 200}, {100, 200}, {70, 140}}, kBounds);
    EXPECT_EQ(selection.GetRect(), expected.GetRect());
    int wrong = 0;
    for (int y = 60; y < 200; ++y)
        for (int x = 40; x < 200; ++x) wrong += selection.ValueAt(x, y) != expected.ValueAt(x, y);
    EXPECT_EQ(wrong, 0);
    // Each release begins with the square as it was, so that the way back leads home.
    drag(0, {100, 100});
    drag(1, {100, 150});
    drag(3, {150, 100});
    drag(4, {150, 150});
    EXPECT_EQ(selection.GetRect(), QRect(100, 100, 100, 100));
    EXPECT_EQ(Selected(selection), 10000);
}

TEST(SelectionTransform, ThinLinesBendSmoothlyAndStayAsStrong) {
    CMaskBitmap comb(QRect(100, 100, 101, 100));
    for (int y = 0; y < 100; ++y)
        for (int x = 0; x < 101; x += 10) comb.SetPixel(x, y, 255);
    CObjSelect selection;
    selection.CombineWith(comb, Combine::New);
    SelectionTransform frame(selection, Kind::Lines, kBounds);
    // The middle row moves by 15 and the bottom row by 30, so each line leans evenly by 0.3 pixels
    // a row.
    for (const auto& [handle, by] : {std::pair{1, 15}, {4, 15}, {7, 15}, {2, 30}, {5, 30}, {8, 30}}) {
        const QPoint from = frame.Handles()[handle];
        frame.Press(from);
        frame.Drag(from + QPoint(by, 0));
    }
    frame.Release(selection);
    int weight = 0, soft = 0;
    for (int y = 0; y < selection.GetHeight(); ++y)
        for (int x = 0; x < selection.GetWidth(); ++x) {
            const int w = MaskWeight(selection.GetPixel(x, y));
            weight += w;
            soft += w > 0 && w < 255;
        }
    // Eleven lines of 100 pixels must keep their total strength; gaps or doubled pixels would
    // change it.
    EXPECT_NEAR(weight / 255.0, 11 * 100, 20);
    // Lines that merely jumped from column to column would have no partial pixels at all.
    EXPECT_GT(soft, 1000);
}

TEST(SelectionTransform, AFoldKeepsWhatIsSelectedOnEitherSide) {
    CObjSelect selection = Rectangle(QRect(100, 100, 100, 100));
    ASSERT_TRUE(selection.Feather(20));
    const CMaskBitmap before = selection;
    SelectionTransform frame(selection, Kind::Lines, kBounds);
    // The right half is turned over, onto the left one.
    for (const int handle : {6, 7, 8}) {
        // The right side goes from about 200 to 130, past the middle at 150, and its faint edge
        // comes to lie on full pixels.
        const QPoint from = frame.Handles()[handle];
        frame.Press(from);
        frame.Drag(from - QPoint(70, 0));
    }
    frame.Release(selection);
    // Where two layers meet the stronger must win, or the faded edge would eat into the left half.
    for (int x = 100; x < 150; ++x) EXPECT_GE(selection.ValueAt(x, 150), before.ValueAt(x, 150)) << x;
}

TEST(SelectionTransform, FillsItsCurvedFrame) {
    CObjSelect selection = Rectangle(QRect(100, 100, 100, 100));
    SelectionTransform frame(selection, Kind::Curves, kBounds);
    frame.Press({150, 100});
    frame.Drag({150, 60});
    // The two lower corners come first, so that the upper line, followed from left to right,
    // closes the outline without crossing it.
    std::vector<QPoint> outline = {{200, 200}, {100, 200}};
    const auto lines = frame.FrameLines();
    for (const QPointF& p : lines[0]) outline.push_back(p.toPoint());
    frame.Release(selection);
    const CMaskBitmap expected = PolygonMask(outline, kBounds);
    EXPECT_EQ(selection.GetRect(), expected.GetRect());
    int wrong = 0;
    for (int y = 50; y < 200; ++y)
        for (int x = 100; x < 200; ++x) wrong += selection.ValueAt(x, y) != expected.ValueAt(x, y);
    // Some pixels may differ, as the points of the curve were rounded.
    EXPECT_LE(wrong, 30);
    // Straight lines up to (150, 60) would add a triangle of 100 * 40 / 2 = 2000 to the 10000, so
    // more than 12000 means that the top is bowed.
    EXPECT_GT(Selected(selection), 12000);
}

TEST(SelectionTransform, SurvivesAnyFrame) {
    CObjSelect selection = Shape(60, 60);
    // All nine handles on one point, then on one line, then far outside.
    for (const Kind kind : {Kind::Lines, Kind::Curves}) {
        SelectionTransform frame(selection, kind, QRect(0, 0, 300, 300));
        for (int i = 0; i < 9; ++i) {
            // A reach of 1 suffices, since the press is exactly on a handle.
            frame.Press(frame.Handles()[i], 1);
            frame.Drag({50, 50});
            frame.Release(selection);
            EXPECT_TRUE(selection.IsValid());
        }
        // Takes handles away from the common point one by one. With the last position, the
        // distance from 50 to -2147483647 no longer fits into 32 bits.
        for (const QPoint far : {QPoint(-100000, 50), {100000, 100000}, {2147483647, -2147483647}}) {
            frame.Press({50, 50});
            frame.Drag(far);
            frame.Release(selection);
            EXPECT_TRUE(QRect(0, 0, 300, 300).contains(selection.GetRect()));
        }
    }
}

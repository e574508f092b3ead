/*
 * Checks how a selection is built, combined, inverted and hit, and when it ceases to exist. Masks
 * written as rows of characters go in through CombineWith or the shape functions, and Drawn turns
 * the result back into text for comparison. The cases also fix the values at which a partly
 * selected pixel counts as inside, which differ from command to command. Where a mask is written
 * directly with Fill, Finish has to follow before its edge or validity is read.
 */
#include "core/select/obj_select.h"

#include "core/select/shapes.h"
#include "drawn_mask.h"

namespace {

const QRect kBounds(-100, -100, 300, 300);

CObjSelect SelectionOf(const std::string& rows, QPoint origin = {}) {
    CObjSelect selection;
    selection.CombineWith(MaskOf(rows, origin), Combine::New);
    return selection;
}

}  // namespace

TEST(ObjSelect, CombinesRectangles) {
    struct Case {
        Combine mode;
        int pixels;
        QRect place;
    };
    // Two squares of 400 pixels share 100: adding gives 700, subtracting 300, and excluding 700 -
    // 100 = 600.
    const Case cases[] = {{Combine::New, 400, QRect(20, 20, 20, 20)},
                          {Combine::Add, 700, QRect(10, 10, 30, 30)},
                          {Combine::Subtract, 300, QRect(10, 10, 20, 20)},
                          {Combine::Intersect, 100, QRect(20, 20, 10, 10)},
                          {Combine::Exclude, 600, QRect(10, 10, 30, 30)}};
    for (const Case& c : cases) {
        CObjSelect selection;
        selection.SelectRect(QRect(10, 10, 20, 20), c.mode, kBounds);
        ASSERT_EQ(Selected(selection), 400) << "without a selection every mode begins one";
        selection.SelectRect(QRect(20, 20, 20, 20), c.mode, kBounds);
        EXPECT_EQ(Selected(selection), c.pixels) << static_cast<int>(c.mode);
        EXPECT_EQ(selection.GetRect(), c.place) << static_cast<int>(c.mode);
    }
}

// 'l' is 120, 'm' 130 and 'y' 250: partly selected. Every row of a case reads the same.
TEST(ObjSelect, TreatsPartlySelectedPixelsByTheKindOfShape) {
    struct Case {
        const char* name;
        Combine mode;
        bool isRectangle;
        int selected;
        const char* expected;
    };
    // The number is the value from which an old pixel counts as selected. At 128 the 'l' drops out
    // while 'm' and 'y' become full; at 255 only '#' counts. Intersecting with a rectangle keeps
    // the values as they are.
    const Case cases[] = {
        {"rectangle, intersect", Combine::Intersect, true, 128, ".lmy#"},
        {"shape, intersect", Combine::Intersect, false, 128, "..###"},
        {"wand, intersect", Combine::Intersect, false, 255, "....#"},
        {"add", Combine::Add, false, 128, "#####"},
        {"subtract", Combine::Subtract, false, 128, "#...."},
        {"shape, exclude", Combine::Exclude, false, 128, "##..."},
        {"wand, exclude", Combine::Exclude, false, 255, "####."},
    };
    for (const Case& c : cases) {
        // Four equal rows, because some cases leave a single column, and a selection with fewer
        // than four edge pixels would vanish.
        CObjSelect selection = SelectionOf("#lmy#/#lmy#/#lmy#/#lmy#", {5, 5});
        selection.CombineWith(MaskOf("####/####/####/####", {6, 5}), c.mode, c.isRectangle, c.selected);
        // Copies a fixed range of columns, as the box may have shrunk; column 5 lies outside the
        // second mask.
        for (int y = 5; y < 9; ++y)
            EXPECT_EQ(Drawn(selection.CopyRect(QRect(5, y, 5, 1))), c.expected) << c.name;
    }
}

TEST(ObjSelect, OnlyFullPixelsOfAnotherMaskCount) {
    CObjSelect selection = SelectionOf("####/####");
    // The 'y' of 250 falls on column 0 and removes nothing; the '#' clears column 1.
    selection.SubtractMask(MaskOf("y#/y#", {0, 0}));
    EXPECT_EQ(Drawn(selection), "#.##/#.##");
    selection.AddMask(MaskOf("y#/y#", {3, 0}));
    EXPECT_EQ(Drawn(selection), "#.###/#.###");
    CObjSelect none;
    // Unlike CombineWith, adding a mask does not begin a selection where there is none.
    none.AddMask(MaskOf("####/####"));
    EXPECT_FALSE(none.IsValid());
}

TEST(ObjSelect, VanishesWithThreeEdgePixelsOrFewer) {
    EXPECT_FALSE(SelectionOf("###").IsValid());
    EXPECT_TRUE(SelectionOf("####").IsValid());
    CObjSelect selection = SelectionOf("####/####");
    selection.SelectRect(QRect(0, 0, 4, 2), Combine::Subtract, kBounds);
    EXPECT_FALSE(selection.IsValid());
    selection = SelectionOf("####/####");
    selection.SelectRect(QRect(50, 50, 4, 2), Combine::Intersect, kBounds);
    EXPECT_FALSE(selection.IsValid());
    EXPECT_FALSE(selection.Backup().IsValid());
}

TEST(ObjSelect, TooFewPointsChangeNothing) {
    CObjSelect selection = SelectionOf("####/####");
    EXPECT_EQ(selection.SelectPolygon({{0, 0}, {9, 9}}, Combine::New, kBounds).Reason(),
              "点数太少，无法构成多边形");
    EXPECT_EQ(Drawn(selection), "####/####");
    EXPECT_TRUE(selection.SelectPolygon({{0, 0}, {9, 0}, {9, 9}, {0, 9}}, Combine::New, kBounds));
    // The corners at 9 are not included themselves: 9 * 9 pixels.
    EXPECT_EQ(Selected(selection), 81);
}

TEST(ObjSelect, HitsAbove128InsideItsMask) {
    CObjSelect selection;
    selection.SetImage(MaskOf("####").Image());
    selection.SetOrigin({10, 10});
    selection.SetPixel(0, 0, 128);
    selection.SetPixel(1, 0, 129);
    EXPECT_FALSE(selection.HitTest({10, 10}));
    EXPECT_TRUE(selection.HitTest({11, 10}));
    EXPECT_TRUE(selection.HitTest({13, 10}));
    // The mask ends at column 13, so this point is outside it.
    EXPECT_FALSE(selection.HitTest({14, 10}));
}

TEST(ObjSelect, InvertsInsideTheLayer) {
    struct Case {
        const char* before;
        QPoint origin;
        const char* after;  // nullptr: no selection
        QPoint place;
    };
    // In turn: a block inside; the upper half, after which the box starts at row 2; a selection
    // wholly above the layer, which gives all of it; partial values, of which 120 becomes selected
    // and 130 does not; and one that covers the layer and leaves nothing.
    const Case cases[] = {
        {"##/##", {1, 1}, "#####/#..##/#..##/#####", {0, 0}},
        {"#####/#####", {0, 0}, "#####/#####", {0, 2}},
        {"####/####", {-2, -2}, "#####/#####/#####/#####", {0, 0}},
        {"lmy#/lmy#", {0, 0}, "#...#/#...#/#####/#####", {0, 0}},
        {"########/########/########/########/########", {-1, -1}, nullptr, {}},
    };
    for (const Case& c : cases) {
        CObjSelect selection = SelectionOf(c.before, c.origin);
        selection.Invert(QSize(5, 4));
        if (!c.after) {
            EXPECT_FALSE(selection.IsValid()) << c.before;
            continue;
        }
        EXPECT_EQ(Drawn(selection), c.after) << c.before;
        EXPECT_EQ(selection.GetOrigin(), c.place) << c.before;
    }
}

TEST(ObjSelect, InvertsLargeSelectionsOnAllProcessors) {
    CObjSelect selection;
    selection.SelectEllipse(QRect(100, 100, 1800, 1300), Combine::New, QRect(0, 0, 2000, 1500));
    const int inside = Selected(selection);
    selection.Invert(QSize(2000, 1500));
    EXPECT_EQ(Selected(selection), 2000 * 1500 - inside);
}

TEST(ObjSelect, FindsTheEdge) {
    struct Case {
        const char* name;
        std::string rows;
        size_t edge;
    };
    std::string full = "##########";
    for (int y = 1; y < 10; ++y) full.append("/##########");
    std::string ring = full;
    // Opens a hole of two pixels in row 4, each row taking 11 characters with its slash. The hole
    // has 10 neighbours, the diagonal ones included, and all of them join the 36 on the outside.
    ring.replace(4 * 11 + 4, 2, "..");
    const Case cases[] = {{"full", full, 36}, {"hole", ring, 36 + 10}, {"two", "##.##/##.##", 8}};
    for (const Case& c : cases) EXPECT_EQ(SelectionOf(c.rows).EdgePixels().size(), c.edge) << c.name;

    // 126 is outside, 127 inside.
    CObjSelect faint;
    faint.CreateBlank(QRect(0, 0, 5, 5));
    faint.Fill(127);
    faint.Finish();
    // The rim of 5 by 5 is 25 - 9 = 16 pixels.
    EXPECT_EQ(faint.EdgePixels().size(), 16u);
    faint.Fill(126);
    faint.Finish();
    EXPECT_FALSE(faint.IsValid());
}

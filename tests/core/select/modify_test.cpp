/*
 * Checks the commands that alter an existing selection: feathering, smoothing, expanding,
 * contracting, making a border, and what the edges of a layer do to them. The tests start from
 * rectangles, ellipses or polygons, run a command and compare the box, the number of selected
 * pixels or single mask values. Feathering is tied to a hard state of the selection, which
 * Unfeather brings back and from which the next Feather starts. Commands that would leave nothing
 * are expected to keep the selection as it was.
 */
#include <algorithm>
#include <cmath>
#include <vector>

#include "core/select/masked.h"
#include "drawn_mask.h"

namespace {

// Far larger than the shapes below, and it begins at negative coordinates, so that drawing past
// the origin cuts nothing off.
const QRect kBounds(-1000, -1000, 3000, 3000);

CObjSelect Rectangle(const QRect& rect) {
    CObjSelect selection;
    selection.SelectRect(rect, Combine::New, kBounds);
    return selection;
}

}  // namespace

TEST(Modify, FeatherFadesAFill) {
    CObjSelect selection = Rectangle(QRect(5, 5, 40, 40));
    ASSERT_TRUE(selection.Feather(10));
    QImage picture = NewPicture(50, 50, 0xffffffff);
    ASSERT_TRUE(ApplyMasked(picture, selection, [](QImage& part) { part.fill(0xff000000); }));
    // Row 25 is far from the top and bottom, so only the left edge counts. The black fill has no
    // effect on the edge pixel and gains about 50 a column, until it is complete five pixels
    // further in.
    const int expected[] = {255, 205, 155, 103, 53, 0};
    for (int i = 0; i < 6; ++i) EXPECT_EQ(qRed(picture.pixel(5 + i, 25)), expected[i]) << i;
    EXPECT_EQ(selection.GetRect(), QRect(5, 5, 40, 40));

    // Keeps the mask after the first pass. The second pass has to start from the hard rectangle
    // again; blurring the blurred mask would give a wider slope.
    const CMaskBitmap once = selection;
    ASSERT_TRUE(selection.Feather(10));
    EXPECT_EQ(selection.Image(), once.Image()) << "feathering does not add up";
}

TEST(Modify, FeatherStartsFromEveryLaterChange) {
    struct Case {
        const char* name;
        void (*change)(CObjSelect&);
        QRect place;
    };
    // Each change comes after Unfeather, and the next Feather must build on its result, not on the
    // rectangle from before. A command that forgot to renew the hard state would bring the old
    // shape back here.
    const Case cases[] = {
        {"invert", [](CObjSelect& s) { s.Invert(QSize(100, 100)); }, QRect(0, 0, 100, 100)},
        {"expand", [](CObjSelect& s) { s.Expand(5); }, QRect(5, 5, 50, 50)},
        {"turn", [](CObjSelect& s) { s.Rotate(90); }, QRect(10, 10, 40, 40)},
        {"scale", [](CObjSelect& s) { s.ScaleTo(QRect(0, 0, 60, 30)); }, QRect(0, 0, 60, 30)},
        {"border", [](CObjSelect& s) { s.MakeBorder(20); }, QRect(0, 0, 60, 60)},
        {"copy", [](CObjSelect& s) { s = CObjSelect(s); }, QRect(10, 10, 40, 40)},
        {"move",
         [](CObjSelect& s) {
             s.OffsetOrigin({7, 0});
         },
         QRect(17, 10, 40, 40)},
    };
    for (const Case& c : cases) {
        CObjSelect selection = Rectangle(QRect(10, 10, 40, 40));
        ASSERT_TRUE(selection.Feather(4));
        selection.Unfeather();
        c.change(selection);
        const CMaskBitmap hard = selection;
        ASSERT_TRUE(selection.Feather(3)) << c.name;
        EXPECT_EQ(selection.GetRect(), c.place) << c.name;
        CMaskBitmap expected = hard;
        // The same blur applied to a plain mask, without any remembered state, gives the values to
        // expect.
        expected.BoxBlurInward(3);
        EXPECT_EQ(selection.Image(), expected.Image()) << c.name;
        selection.Unfeather();
        EXPECT_EQ(selection.Image(), hard.Image()) << c.name;
    }
}

TEST(Modify, FeatherRefusesWhatIsTooSmall) {
    struct Case {
        int size, radius;
        bool works;
    };
    // The limit depends on the radius: 3 needs a width of 30, and 10 needs 40. In the last two
    // cases the fixed height of 100 is the shorter side, and it takes 99 but not 100.
    for (const Case& c : {Case{29, 3, false},
                          {30, 3, true},
                          {40, 10, true},
                          {39, 10, false},
                          {39, 3, true},
                          {9, 1, false},
                          {50, 49, true},
                          {50, 50, false},
                          {150, 99, true},
                          {150, 100, false}}) {
        CObjSelect selection = Rectangle(QRect(0, 0, c.size, 100));
        const Status status = selection.Smooth(c.radius);
        EXPECT_EQ(status.Ok(), c.works) << c.size << " by " << c.radius;
        if (!c.works) {
            EXPECT_EQ(status.Reason(), "选区宽度或者长度太小，无法完成羽化");
            // A refusal must come before the mask is touched, so the corner is still fully
            // selected.
            EXPECT_EQ(selection.GetPixel(0, 0), 255);
        }
    }
    // A frame two pixels thick would fade away altogether.
    CObjSelect frame = Rectangle(QRect(0, 0, 100, 100));
    frame.SelectRect(QRect(2, 2, 96, 96), Combine::Subtract, kBounds);
    EXPECT_FALSE(frame.Feather(30));
    // The frame keeps its 10000 - 9216 = 784 pixels.
    EXPECT_EQ(Selected(frame), 100 * 100 - 96 * 96);
    // Two bars become so faint that no command would touch a pixel.
    CObjSelect bars = Rectangle(QRect(0, 0, 100, 100));
    // Leaves rows 0 to 19 and 80 to 99. The box is still 100 by 100, and the cases above accept a
    // radius of 49 for a solid 50 by 100, so the size of the box alone cannot decide this.
    bars.SelectRect(QRect(0, 20, 100, 60), Combine::Subtract, kBounds);
    EXPECT_FALSE(bars.Feather(40));
    EXPECT_EQ(Selected(bars), 100 * 40);
}

TEST(Modify, ExpandsAndContracts) {
    struct Case {
        int amount;
        QRect place;
    };
    // Contracting by 3 takes 6 from each dimension: 20 by 10 becomes 14 by 4. By 5 the height
    // would come to 0, so the rectangle stays whole. The count of pixels also shows that the
    // corners stay square.
    for (const Case& c : {Case{5, QRect(95, 45, 30, 20)},
                          {-3, QRect(103, 53, 14, 4)},
                          {-5, QRect(100, 50, 20, 10)},
                          {0, QRect(100, 50, 20, 10)}}) {
        CObjSelect selection = Rectangle(QRect(100, 50, 20, 10));
        selection.Expand(c.amount);
        EXPECT_EQ(selection.GetRect(), c.place) << c.amount;
        EXPECT_EQ(Selected(selection), c.place.width() * c.place.height()) << c.amount;
    }
    // What was cut away before does not take part: the half that is left grows on all its sides.
    CObjSelect half = Rectangle(QRect(0, 0, 1000, 100));
    // Leaves 50 by 100 pixels. Growing by 5 on each side makes 60 by 110, which fails if the box
    // still remembers the width of 1000.
    half.SelectRect(QRect(50, 0, 950, 100), Combine::Subtract, kBounds);
    half.Expand(5);
    EXPECT_EQ(half.GetRect(), QRect(-5, -5, 60, 110));
}

TEST(Modify, MakesABorder) {
    CObjSelect selection = Rectangle(QRect(0, 0, 100, 100));
    selection.MakeBorder(10);
    EXPECT_EQ(selection.GetRect(), QRect(-5, -5, 110, 110));
    // Half of the width goes outwards and half inwards: 110 * 110 - 90 * 90 = 4000.
    EXPECT_EQ(Selected(selection), 4000);
    // One pixel wide, it still goes all the way round.
    selection = Rectangle(QRect(0, 0, 6, 5));
    selection.MakeBorder(1);
    EXPECT_EQ(Drawn(selection), "######/#....#/#....#/#....#/######");
    selection = Rectangle(QRect(0, 0, 20, 20));
    selection.MakeBorder(19);
    // This is the 20 * 20 of the plain square: a border almost as wide as the square itself adds
    // no pixels and takes none.
    EXPECT_EQ(Selected(selection), 400);
}

TEST(Modify, EveryEdgeOfARingMovesAndStaysRound) {
    struct Case {
        const char* name;
        void (*change)(CObjSelect&);
        std::vector<int> edges;  // radii, from the middle outwards
    };
    // The ring has radii 30 and 70. Expanding by 12 shrinks the hole to 18 and moves the outside
    // to 82; a border of 12 puts 6 on either side of both edges, which makes four edges.
    for (const Case& c : {Case{"expand", [](CObjSelect& s) { s.Expand(12); }, {18, 82}},
                          {"contract", [](CObjSelect& s) { s.Expand(-12); }, {42, 58}},
                          {"border", [](CObjSelect& s) { s.MakeBorder(12); }, {24, 36, 64, 76}}}) {
        CObjSelect ring;
        ring.SelectEllipse(QRect(-70, -70, 140, 140), Combine::New, kBounds);
        ring.SelectEllipse(QRect(-30, -30, 60, 60), Combine::Subtract, kBounds);
        c.change(ring);
        int wrong = 0;
        for (int y = -90; y < 90; ++y)
            for (int x = -90; x < 90; ++x) {
                // Measured to the middle of the pixel, as the ring is centred on the corner
                // between four pixels.
                const double radius = std::hypot(x + 0.5, y + 0.5);
                // Pixels within one of an edge are skipped, because rounding may put them on
                // either side.
                if (std::ranges::any_of(c.edges, [=](int edge) { return std::abs(radius - edge) < 1; }))
                    continue;
                const auto crossed = std::ranges::count_if(c.edges, [=](int edge) { return edge < radius; });
                // Going outwards, each edge crossed switches between outside and inside, so an odd
                // count means selected. At radius 50 the expanded ring has crossed only 18 and
                // must be 255; the border has crossed 24 and 36 and must be 0.
                wrong += ring.ValueAt(x, y) != crossed % 2 * 255;
            }
        EXPECT_EQ(wrong, 0) << c.name;
    }
}

TEST(Modify, ASoftEdgeMovesWithItsSlope) {
    CObjSelect soft = Rectangle(QRect(0, 0, 60, 60));
    ASSERT_TRUE(soft.Feather(10));
    for (const int amount : {15, -15}) {
        CObjSelect moved = soft;
        moved.Expand(amount);
        // The whole slope has to arrive unchanged: what was at x is now at x - 15 after expanding
        // and at x + 15 after contracting. Starting at -2 includes the empty pixels outside the
        // edge.
        for (int x = -2; x < 10; ++x) EXPECT_EQ(moved.ValueAt(x - amount, 30), soft.ValueAt(x, 30)) << amount;
    }
}

TEST(Modify, ContractingLeavesPartsInPlaceAndNeverRemovesAll) {
    CObjSelect letters = Rectangle(QRect(0, 0, 6, 40));
    letters.SelectRect(QRect(100, 0, 8, 40), Combine::Add, kBounds);
    letters.Expand(-4);
    // By 4 both bars, 6 and 8 wide, would be gone, so neither is touched.
    EXPECT_EQ(Selected(letters), 14 * 40);
    letters.Expand(-3);
    // By 3 the first bar goes (6 - 6 = 0) and the second keeps 8 - 6 = 2 columns, from x = 103,
    // without shifting.
    EXPECT_EQ(letters.GetRect(), QRect(103, 3, 2, 34));
}

TEST(Modify, WhatTheLayerCutsOffGoesOnBehindItsEdges) {
    const QRect layer(0, 0, 300, 200);
    const auto ellipse = [](const QRect& rect) {
        CObjSelect selection;
        selection.SelectEllipse(rect, Combine::New, kBounds);
        return selection;
    };
    const auto inverted = [&](CObjSelect selection) {
        selection.Invert(layer.size());
        return selection;
    };
    // Adds a piece that reaches 30 pixels past the left edge beside only a part of the sky, so the
    // outline out there does not follow the edge.
    CObjSelect skyAndMore = Rectangle(QRect(0, 0, 300, 90));
    skyAndMore.SelectRect(QRect(-30, 20, 60, 40), Combine::Add, kBounds);
    CObjSelect skyByHand;
    ASSERT_TRUE(skyByHand.SelectPolygon(
        {{-3, 110}, {150, 95}, {329, 105}, {321, -26}, {200, -30}, {100, -24}, {-6, -7}}, Combine::New,
        kBounds));
    // Reaches past the left and the top edge, and has been contracted once with the layer given,
    // so the second change meets the result of the first.
    CObjSelect shrunkBefore = Rectangle(QRect(-40, -4, 160, 94));
    shrunkBefore.Expand(-5, layer);
    CObjSelect softened = Rectangle(layer);
    ASSERT_TRUE(softened.Feather(2));  // which leaves two of its sides hard
    CObjSelect stored = softened;
    stored.Finish();

    // Either the pixels along the edges stay selected, or the layer changes nothing.
    struct Case {
        const char* name;
        CObjSelect selection;
        std::vector<QPoint> kept;
    };
    // Each case lists points on the edges of the layer that must stay fully selected. An empty
    // list means that giving the layer must make no difference at all.
    const Case cases[] = {
        {"all but a speck",
         inverted(Rectangle(QRect(12, 12, 8, 8))),
         {{0, 100}, {299, 0}, {299, 199}, {0, 199}}},
        {"an inverted oval", inverted(ellipse(layer)), {{0, 0}, {299, 0}, {299, 199}, {0, 199}}},
        {"a sky", Rectangle(QRect(0, 0, 300, 90)), {{0, 0}, {0, 60}, {150, 0}, {299, 60}}},
        {"a sky with more beyond the layer", skyAndMore, {{0, 0}, {0, 60}, {150, 0}, {299, 60}}},
        {"a sky drawn unevenly beyond three edges", skyByHand, {{0, 0}, {0, 60}}},
        {"over a corner, shrunk before", shrunkBefore, {{0, 0}, {60, 0}}},
        {"drawn a little beyond an edge", Rectangle(QRect(100, 150, 90, 53)), {{125, 199}, {165, 199}}},
        {"drawn far beyond one edge and a little beyond the next",
         Rectangle(QRect(200, 150, 160, 53)),
         {{230, 199}, {299, 199}}},
        {"away from the edges", ellipse(QRect(60, 50, 100, 80)), {}},
        {"an oval over an edge", ellipse(QRect(60, 80, 180, 150)), {}},
        {"an oval over a corner", ellipse(QRect(200, 110, 140, 120)), {}},
        {"a small oval, a quarter of it over an edge", ellipse(QRect(60, 140, 180, 80)), {}},
        {"an oval", ellipse(layer), {}},
        {"an oval drawn beyond the corners", ellipse(QRect(-4, -3, 307, 207)), {}},
        {"all", Rectangle(layer), {}},
        {"all, softened", softened, {}},
        {"all, softened and stored", stored, {}},
        {"from corner to corner by hand", Rectangle(QRect(6, 3, 294, 197)), {}},
    };
    for (const Case& c : cases)
        for (const int amount : {20, -20}) {
            SCOPED_TRACE(c.name + std::to_string(amount));
            // Takes the selection by value, so that both runs below start from the same state.
            const auto change = [&](CObjSelect selection, const QRect& bounds) {
                if (amount > 0)
                    EXPECT_TRUE(selection.Feather(amount, bounds));
                else
                    selection.Expand(amount, bounds);
                return selection;
            };
            // The same change twice: once knowing the layer and once with an empty rectangle in
            // its place.
            const CObjSelect changed = change(c.selection, layer), alone = change(c.selection, {});
            // Going on behind the edges must not make the selection larger than it was.
            EXPECT_TRUE(c.selection.GetRect().contains(changed.GetRect()));
            for (const QPoint& point : c.kept) {
                EXPECT_EQ(changed.ValueAt(point.x(), point.y()), 255) << point.x() << ' ' << point.y();
                // Shows that the point is well chosen: without the layer it does lose strength.
                EXPECT_LT(alone.ValueAt(point.x(), point.y()), 255);
            }
            EXPECT_EQ(changed.Image() == alone.Image(), c.kept.empty());
        }
}

// Selections that follow the mouse: the magnetic outline, the quick selection and the manual pen.

#include "core/base/random.h"
#include "core/picture/picture.h"
#include "core/select/magnetic_select.h"
#include "core/select/manual_pen.h"
#include "core/select/quick_select.h"
#include "core/select/shapes.h"
#include "drawn_mask.h"

namespace {

// A rectangle of one grey on another.
QImage Picture(const QSize& size, const QRect& rect, int inside = 160, int outside = 100) {
    // An empty `QRect()` ends at -1, before it starts, so the loops do nothing and the picture is
    // one even grey.
    QImage picture = NewPicture(size.width(), size.height(), qRgb(outside, outside, outside));
    for (int y = rect.top(); y <= rect.bottom(); ++y)
        for (int x = rect.left(); x <= rect.right(); ++x)
            picture.setPixel(x, y, qRgb(inside, inside, inside));
    return picture;
}

}  // namespace

TEST(MagneticSelect, LiesOnTheColorStep) {
    // Round a square, 4 pixels inside or outside of its sides, slowly or fast.
    const QRect object(60, 50, 100, 90);
    const QImage layer = Picture({220, 200}, object);
    for (const int aside : {-4, 4})
        for (const int speed : {1, 7}) {
            // With -4 the rectangle shrinks and the mouse runs inside the object, at x = 155 on
            // the right; with 4 it runs outside, at 163.
            const QRect way = object.adjusted(-aside, -aside, aside, aside);
            // The way starts and ends in the middle of the right side, so the outline closes on a
            // straight edge and not at a corner.
            const QPoint corners[] = {{way.right(), 95}, way.bottomRight(), way.bottomLeft(),
                                      way.topLeft(),     way.topRight(),    {way.right(), 95}};
            CMagnaticSelect magnet(layer, corners[0], 10, 30);
            // The object's last column is 159. Outline points lie on the lines between pixels, so
            // its right edge is at 160, and the start must jump there from either side.
            EXPECT_EQ(magnet.Outline().front(), QPoint(160, 95));
            for (int i = 1; i < 6; ++i) {
                const QPoint side = corners[i] - corners[i - 1];
                // Each side runs along one axis, so the sum is its length. Inside the object the
                // lower side is 91 long and takes 13 moves at speed 7; the last move, k = steps,
                // always lands on the corner.
                const int steps = (std::abs(side.x()) + std::abs(side.y())) / speed;
                for (int k = 1; k <= steps; ++k) magnet.MoveTo(corners[i - 1] + side * k / steps);
            }
            CObjSelect selection;
            magnet.Select(selection, Combine::New, layer.rect());
            int wrong = 0;
            // Rows and columns 80 to 119 keep clear of the corners. On each side the last pixel of
            // the object must be selected and the first one beyond it must not, so a shift by a
            // single pixel counts as wrong.
            for (int i = 80; i < 120; ++i)
                wrong += !selection.HitTest({60, i}) + selection.HitTest({59, i}) +    // left
                         !selection.HitTest({159, i}) + selection.HitTest({160, i}) +  // right
                         !selection.HitTest({i, 50}) + selection.HitTest({i, 49}) +    // top
                         !selection.HitTest({i, 139}) + selection.HitTest({i, 140});
            EXPECT_EQ(wrong, 0) << aside << " at " << speed;
        }
}

TEST(MagneticSelect, FollowsTheMouseWhereThereIsNoEdge) {
    const QImage layer = Picture({100, 100}, QRect());
    CMagnaticSelect magnet(layer, {10, 10}, 10000, 100);
    magnet.MoveTo({14, 7});
    // The start comes twice. After that each point is next to the one before, a step to the side
    // and a step up in turn, with a diagonal step at the end.
    const std::vector<QPoint> expected = {{10, 10}, {10, 10}, {11, 10}, {11, 9},
                                          {12, 9},  {12, 8},  {13, 8},  {14, 7}};
    EXPECT_EQ(magnet.Outline(), expected);
    magnet.MoveTo({300, -50});
    // The mouse is far outside, but the outline stops at the corner of the layer. As points lie
    // between pixels, x may be 100 on a layer of 100 columns.
    EXPECT_EQ(magnet.Outline().back(), QPoint(100, 0));

    CObjSelect selection;
    selection.SelectRect(QRect(0, 0, 9, 9), Combine::New, layer.rect());
    // This outline was never moved, so it encloses nothing. Even with Add, the 81 pixels selected
    // before must go.
    CMagnaticSelect(layer, {10, 10}, 10, 30).Select(selection, Combine::Add, layer.rect());
    EXPECT_FALSE(selection.IsValid()) << "a click removes the selection";
}

TEST(QuickSelect, ReachesForTheEdges) {
    const QRect object(40, 30, 120, 90);
    for (const int noise : {0, 14}) {
        QImage layer = Picture({260, 200}, object);
        Random random(5);
        // The noise is added to the packed colour and so raises only blue: values below 14 bring
        // 160 to 173 at most, with no carry into green.
        for (int y = 0; y < layer.height(); ++y)
            for (int x = 0; x < layer.width(); ++x)
                layer.setPixel(x, y, layer.pixel(x, y) + random.Below(noise));
        // Once across the middle of the object, without coming near its edges.
        const QPoint first(70, 75);
        CObjSelect selection;
        SelectBrushDab(selection, layer, first, 10, Combine::New);
        // A disc of radius 10 has an area of about 314. The nearest edge is 30 pixels away, so the
        // first dab should stay close to that size.
        EXPECT_NEAR(Selected(selection), 314, 30);
        for (int x = 70; x < 130; x += 5)
            SelectBrushStroke(selection, layer, {x, 75}, {x + 5, 75}, Combine::New);
        // The brush alone would cover a band of about 20 by 60 and a disc, some 1500 pixels. The
        // 8640 asked for here can be had only if the selection spreads towards the edges.
        EXPECT_GT(Selected(selection), object.width() * object.height() * 8 / 10) << noise;
        EXPECT_TRUE(object.contains(selection.GetRect())) << noise;

        // The same strokes again, now taking away; they must reach as far as the first ones did
        // and leave nothing.
        for (int x = 70; x < 130; x += 5)
            SelectBrushStroke(selection, layer, {x, 75}, {x + 5, 75}, Combine::Subtract);
        EXPECT_FALSE(selection.IsValid()) << noise;
    }
}

TEST(DrawnSelections, HoldOnToBlackLettersOnTheirOwnLayer) {
    const QRect letter(40, 30, 60, 90);
    QImage layer = NewPicture(160, 160);
    for (int y = letter.top(); y <= letter.bottom(); ++y)
        for (int x = letter.left(); x <= letter.right(); ++x) layer.setPixel(x, y, 0xff000000);
    // The letter ends with column 99, so its right edge is the line x = 100.
    EXPECT_EQ(CMagnaticSelect(layer, {96, 70}, 10, 30).Outline().front(), QPoint(100, 70));
    // Of two letters, the nearer one.
    for (int y = 0; y < 160; ++y) layer.setPixel(125, y, 0xff000000);
    // From x = 103 the letter's edge is 3 away and the thin line at 125 is 22 away.
    EXPECT_EQ(CMagnaticSelect(layer, {103, 70}, 38, 30).Outline().front(), QPoint(100, 70));
    // Beside a light part of a letter, that part, though the letter's own end is the stronger edge.
    for (int y = 60; y < 80; ++y)
        for (int x = 70; x < 80; ++x) layer.setPixel(x, y, 0xffc0c0c0);
    // The light part ends at x = 80. From 83 that is 3 away and the letter's end 17; from 96 the
    // end is 4 away and the light part 16. So the same layer gives both answers.
    EXPECT_EQ(CMagnaticSelect(layer, {83, 70}, 30, 30).Outline().front(), QPoint(80, 70));
    EXPECT_EQ(CMagnaticSelect(layer, {96, 70}, 30, 30).Outline().front(), QPoint(100, 70));
    CObjSelect selection;
    SelectBrushStroke(selection, layer, {85, 90}, {90, 105}, Combine::New);
    EXPECT_TRUE(selection.IsValid() && letter.contains(selection.GetRect()));
}

TEST(QuickSelect, LaysDiscsAlongTheWay) {
    // Nothing to hold on to: the strongest step is far away, in the colour of single pixels.
    QImage layer = NewPicture(400, 100, 0xff808080);
    for (int x = 0; x < 400; x += 2)
        for (int y = 0; y < 100; ++y) layer.setPixel(x, y, 0xff000000);
    CObjSelect selection;
    // The way is 135 long, which the discs, 10 apart, do not divide evenly.
    SelectBrushStroke(selection, layer, {100, 50}, {235, 50}, Combine::Add);
    CMaskBitmap discs;
    for (int x = 100; x <= 220; x += 10) discs.Unite(EllipseMask(QRect(x - 10, 40, 20, 20), layer.rect()));
    // The comparison ends at column 214 because discs near the end of the stroke are not in
    // `discs`: one at 230 would begin at column 220. The rows reach 10 beyond the discs above and
    // below, to show that nothing spread there.
    for (int x = 90; x < 215; ++x)
        for (int y = 30; y < 70; ++y)
            ASSERT_EQ(selection.ValueAt(x, y), discs.ValueAt(x, y)) << x << ", " << y;
}

TEST(QuickSelect, StaysOnTheLayer) {
    const QImage layer = Picture({50, 40}, QRect());
    // The first four points lie one pixel beyond each side of the layer, the last one far off.
    for (const QPoint outside : {QPoint(-1, 10), {50, 10}, {10, -1}, {10, 40}, {-5000, 9000}}) {
        CObjSelect selection;
        SelectBrushDab(selection, layer, outside, 10, Combine::Add);
        EXPECT_FALSE(selection.IsValid());
        SelectBrushStroke(selection, layer, {25, 20}, outside, Combine::Add);
        SelectBrushStroke(selection, layer, outside, {25, 20}, Combine::Add);
        // A stroke may begin or end outside, but what it selects may not. `contains` is false for
        // a null rectangle.
        EXPECT_TRUE(layer.rect().contains(selection.GetRect()));
    }
    CObjSelect selection;
    // On a layer of one pixel, even a dab on that pixel selects nothing.
    SelectBrushDab(selection, Picture({1, 1}, QRect()), {0, 0}, 10, Combine::Add);
    EXPECT_FALSE(selection.IsValid());
}

TEST(ManualPen, StampsEllipsesAlongTheWay) {
    const QRect layer(0, 0, 200, 100);
    CObjSelect selection;
    // These 100 pixels lie away from the pen's whole way, so they show that the pen adds to a
    // selection and doesn't replace it.
    selection.SelectRect(QRect(150, 80, 10, 10), Combine::New, layer);
    ManualSelectionPen pen(20, 10, true);
    pen.Press({50, 50});
    // A move to the pressed place itself must already leave one ellipse, with the radii 20 and 10.
    pen.MoveTo({50, 50}, selection, layer);
    CMaskBitmap expected = EllipseMask(QRect(30, 40, 40, 20), layer);
    EXPECT_EQ(Selected(selection), 100 + Selected(expected));
    // 25 pixels further: steps of 5.
    pen.MoveTo({75, 50}, selection, layer);
    // The centres go from 55 to 75, so the ellipses begin at 35, 40, 45, 50 and 55.
    for (int i = 1; i <= 5; ++i) expected.Unite(EllipseMask(QRect(30 + 5 * i, 40, 40, 20), layer));
    EXPECT_EQ(Selected(selection), 100 + Selected(expected));

    // At the side of the layer the pen is cut off, not squeezed.
    ManualSelectionPen eraser(10, 10, false);
    selection.SelectRect(layer, Combine::New, layer);
    eraser.Press({199, 50});
    // The ellipse is centred on x = 200, just past the last column, so only its part in columns
    // 190 to 199 is erased.
    eraser.MoveTo({200, 50}, selection, layer);
    EXPECT_EQ(Selected(selection), 200 * 100 - Selected(EllipseMask(QRect(190, 40, 20, 20), layer)));
    // What is gone is not drawn anew.
    selection.Clear();
    // The eraser is still in its stroke here, with no mask left to work on.
    eraser.MoveTo({100, 50}, selection, layer);
    EXPECT_FALSE(selection.IsValid());
}

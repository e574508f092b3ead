/*
 * Checks the selections that go by colour: the flood fill, the magic wand, the marking of a colour
 * range, and growing to touching or similar colours. Most tests paint a small layer with
 * `Squares`, run one selection on it and compare its box, its number of pixels or its drawn text
 * with values worked out from the layout. The flood fill is also compared, pixel by pixel, with a
 * simple fill written out in the test.
 */
#include "core/select/by_color.h"

#include <QPainter>
#include <vector>

#include "core/base/random.h"
#include "core/color/color_match.h"
#include "core/picture/picture.h"
#include "core/select/flood_mask.h"
#include "drawn_mask.h"

namespace {

// Squares are painted in the order of the list, so a later one covers an earlier one. They must
// lie inside `size`, as their pixels are set without clipping.
QImage Squares(const QSize& size, QRgb ground, const std::vector<std::pair<QRect, QRgb>>& squares) {
    QImage picture = NewPicture(size.width(), size.height(), ground);
    for (const auto& [rect, color] : squares)
        for (int y = rect.top(); y <= rect.bottom(); ++y)
            for (int x = rect.left(); x <= rect.right(); ++x) picture.setPixel(x, y, color);
    return picture;
}

const QRgb kRed = 0xffff0000, kWhite = 0xffffffff, kBlue = 0xff0000ff;

}  // namespace

TEST(FloodMask, FindsExactlyTheConnectedPixels) {
    // Noise at several densities against the plainest possible fill.
    Random random(7);
    // Against a black seed the tolerance is the highest red that passes: 60 lets through 61 of 256
    // values, about a quarter, and 200 about four fifths. The values 140 and 165 lie on either
    // side of the share, near 59 percent, at which random pixels begin to connect across a whole
    // grid, where the ways are most winding.
    for (const int tolerance : {60, 140, 165, 200}) {
        QImage picture = NewPicture(61, 47);
        for (int y = 0; y < 47; ++y)
            for (int x = 0; x < 61; ++x)
                picture.setPixel(x, y, qRgba(random.Below(256), 0, 0, random.Below(256)));
        const QPoint seed(30, 20);
        // An opaque black seed passes its own test, so the fill never starts empty, and it leaves
        // red as the one channel that differs.
        picture.setPixelColor(seed, QColor(0, 0, 0));
        std::vector<char> reached(61 * 47, 0);
        std::vector<QPoint> open{seed};
        QRect box;
        while (!open.empty()) {
            const QPoint p = open.back();
            open.pop_back();
            // The bounds come first, because the index into `reached` is valid only for a point
            // inside the picture. Pixels already reached are skipped, which is what ends the loop.
            if (!picture.rect().contains(p) || reached[p.y() * 61 + p.x()] ||
                qRed(picture.pixel(p)) > tolerance || qAlpha(picture.pixel(p)) == 0)
                continue;
            reached[p.y() * 61 + p.x()] = 1;
            box |= QRect(p, QSize(1, 1));
            for (const QPoint step : {QPoint(1, 0), {-1, 0}, {0, 1}, {0, -1}}) open.push_back(p + step);
        }
        const CMaskBitmap mask = BuildFloodMask(picture, seed, tolerance);
        // The box is compared before the pixels, so a mask that lies in the wrong place stops the
        // test with one message.
        ASSERT_EQ(mask.GetRect(), box) << tolerance;
        for (int y = 0; y < 47; ++y)
            for (int x = 0; x < 61; ++x)
                ASSERT_EQ(mask.ValueAt(x, y), reached[y * 61 + x] ? 255 : 0)
                    << tolerance << ": " << x << ", " << y;
    }
}

// All three channels differ by 10 here, 30 in sum. That 10 is enough and 9 is not shows that the
// channels are compared one by one and not added up.
TEST(FloodMask, ToleranceCountsForEachChannel) {
    EXPECT_TRUE(IsColorSimilar(qRgb(10, 10, 10), qRgb(20, 0, 20), 10));
    EXPECT_FALSE(IsColorSimilar(qRgb(10, 10, 10), qRgb(20, 0, 20), 9));
    const QImage picture = Squares({2, 1}, qRgb(10, 10, 10), {{QRect(1, 0, 1, 1), qRgb(20, 0, 20)}});
    EXPECT_EQ(BuildFloodMask(picture, {0, 0}, 10).GetWidth(), 2);
    EXPECT_EQ(BuildFloodMask(picture, {0, 0}, 9).GetWidth(), 1);
    // One step beyond each side of the 2 by 1 picture; even the widest tolerance must give no mask
    // there.
    for (const QPoint outside : {QPoint(-1, 0), {2, 0}, {0, -1}, {0, 1}})
        EXPECT_FALSE(BuildFloodMask(picture, outside, 255).IsValid());
}

TEST(MagicWand, SelectsASquareInTheCorner) {
    const QImage layer = Squares({50, 40}, kWhite, {{QRect(0, 0, 20, 20), kRed}});
    CObjSelect selection;
    selection.MagicWand({5, 5}, 0, layer, Combine::New);
    EXPECT_EQ(Selected(selection), 400);
    EXPECT_EQ(selection.GetRect(), QRect(0, 0, 20, 20));
    EXPECT_EQ(selection.seed, QPoint(5, 5));

    struct Case {
        Combine mode;
        int pixels;
    };
    // On a selection that lies half on the square.
    for (const Case& c : {Case{Combine::New, 400},
                          {Combine::Add, 600},
                          {Combine::Subtract, 200},
                          {Combine::Intersect, 200},
                          {Combine::Exclude, 400}}) {
        // The rectangle takes columns 10 to 29 and the red square columns 0 to 19, both 20 high,
        // so they share 200 of their 400 pixels each: 600 together, 200 in common, 400 in just one
        // of them.
        selection.SelectRect(QRect(10, 0, 20, 20), Combine::New, layer.rect());
        EXPECT_EQ(selection.seed, QPoint(-1, -1));
        selection.MagicWand({0, 0}, 0, layer, c.mode);
        EXPECT_EQ(Selected(selection), c.pixels) << static_cast<int>(c.mode);
        // Only what the click made alone can be made again from it.
        EXPECT_EQ(selection.seed, c.mode == Combine::New ? QPoint(0, 0) : QPoint(-1, -1))
            << static_cast<int>(c.mode);
    }
    const CMaskBitmap before = selection;
    // Column 50 is the first one to the right of the layer. Although the mode is New, the
    // selection left by the last case must survive.
    selection.MagicWand({50, 0}, 0, layer, Combine::New);
    EXPECT_EQ(selection.Image(), before.Image()) << "a click beside the layer does nothing";
}

TEST(MagicWand, GoesByWhatIsSeenOfAnErasedPlace) {
    QImage layer = Squares({50, 40}, kWhite, {{QRect(0, 0, 20, 20), kRed}});
    // Clears the alpha but keeps the colours, so the erased strip still holds red up to column 19
    // and white from 20 to 29. The first click must take both as one area, and the second must
    // stop at the strip though the red goes on beneath it.
    for (int y = 0; y < 10; ++y)
        for (int x = 0; x < 30; ++x) layer.setPixel(x, y, layer.pixel(x, y) & 0xffffff);
    CObjSelect selection;
    selection.MagicWand({5, 5}, 0, layer, Combine::New);
    EXPECT_EQ(selection.GetRect(), QRect(0, 0, 30, 10));
    selection.MagicWand({5, 15}, 0, layer, Combine::New);
    EXPECT_EQ(selection.GetRect(), QRect(0, 10, 20, 10));
}

TEST(ByColor, MarksAColorRange) {
    const QImage picture = Squares({4, 1}, qRgb(100, 50, 60),
                                   {{QRect(1, 0, 1, 1), qRgb(120, 40, 40)}, {QRect(2, 0, 1, 1), kBlue}});
    CMaskBitmap marks;
    // `marks` lives on between the calls, so Add and Remove work on the result of the line before,
    // while New starts afresh.
    const auto mark = [&](QRgb color, int tolerance, Sample how) {
        EXPECT_TRUE(MarkColorRange(marks, picture, color, tolerance, how));
        return Drawn(marks);
    };
    // The second pixel differs from the sample by 20, 10 and 20, so a tolerance of 19 leaves it
    // out and 20 takes it in.
    EXPECT_EQ(mark(qRgb(100, 50, 60), 19, Sample::New), "#..#");
    EXPECT_EQ(mark(qRgb(100, 50, 60), 20, Sample::New), "##.#");
    EXPECT_EQ(mark(kBlue, 0, Sample::Add), "####");
    EXPECT_EQ(mark(qRgb(120, 40, 40), 5, Sample::Remove), "#.##");
    EXPECT_EQ(mark(kBlue, 0, Sample::New), "..#.");
}

TEST(ByColor, TellsBlackLettersFromTheEmptySpaceAroundThem) {
    const QImage letters =
        Squares({4, 1}, 0, {{QRect(1, 0, 1, 1), qRgb(0, 0, 0)}, {QRect(2, 0, 1, 1), kBlue}});
    // At tolerance 255 no difference of colour can keep pixels apart, so only the transparency
    // separates the two letters in the middle from the empty ends.
    for (const auto& [place, marked] : {std::pair(1, ".##."), {0, "#..#"}}) {
        CMaskBitmap marks;
        EXPECT_TRUE(MarkColorRange(marks, letters, letters.pixel(place, 0), 255, Sample::New));
        EXPECT_EQ(Drawn(marks), marked);
    }
}

TEST(ByColor, GrowsOverWhatTheEdgeTouches) {
    const QImage layer =
        Squares({100, 100}, kWhite, {{QRect(10, 10, 40, 40), kRed}, {QRect(60, 10, 30, 30), kRed}});
    CObjSelect selection;
    selection.SelectRect(QRect(20, 20, 5, 5), Combine::New, layer.rect());
    SelectGrow(selection, layer);
    // The other red square has the same colour but does not touch this one, so it stays out.
    EXPECT_EQ(selection.GetRect(), QRect(10, 10, 40, 40));
    EXPECT_EQ(Selected(selection), 1600);
    // Few edge pixels, some of them beside the layer.
    selection.SelectRect(QRect(-1, 98, 2, 2), Combine::New, QRect(-10, 0, 200, 200));
    SelectGrow(selection, layer);
    // The rectangle covers columns -1 and 0 in rows 98 and 99. Its 2 pixels beside the layer are
    // kept, and the 2 on it spread over all the white, which is the layer without the squares of
    // 1600 and 900.
    EXPECT_EQ(Selected(selection), 2 + 100 * 100 - 1600 - 900);
}

TEST(ByColor, SelectsSimilarColorsEverywhere) {
    const QImage layer = Squares({100, 100}, kBlue,
                                 {{QRect(10, 10, 20, 20), kRed},
                                  {QRect(60, 10, 20, 20), qRgb(232, 0, 0)},     // 23 darker
                                  {QRect(60, 40, 20, 20), qRgb(230, 0, 0)},     // 25 darker
                                  {QRect(60, 70, 20, 20), qRgb(255, 0, 20)}});  // the hue 355
    CObjSelect selection;
    selection.SelectRect(QRect(12, 12, 5, 5), Combine::New, layer.rect());
    SelectSimilar(selection, layer);
    // Three squares of 400 count: the red one, the one 23 darker, and the one of hue 355, which is
    // 5 degrees from red's 0 when the hues are taken as a circle.
    EXPECT_EQ(Selected(selection), 1200);
    EXPECT_FALSE(selection.HitTest({70, 50}));
    EXPECT_TRUE(selection.HitTest({10, 10}));
    EXPECT_TRUE(selection.HitTest({79, 29}));

    // What was selected stays, and places beside the layer don't count.
    selection.SelectRect(QRect(-50, 5, 62, 10), Combine::New, QRect(-100, -100, 300, 300));
    // Of the 620 selected pixels 500 lie beside the layer. Of the 120 on it 110 are blue and 10
    // red, so blue is what gets selected and the red at (25, 25) is not.
    SelectSimilar(selection, layer);
    EXPECT_TRUE(selection.HitTest({-50, 5}));
    EXPECT_TRUE(selection.HitTest({99, 99}));
    EXPECT_FALSE(selection.HitTest({25, 25}));
}

TEST(ByColor, WhatCountsAsSimilar) {
    // In the third case the hues are about 1 and 358, close only across the zero. The greys have
    // hues of 120 and 260, yet must match. The last three cases turn on alpha: a visible colour
    // never matches an empty pixel, and two empty ones match whatever colour they still hold.
    const struct {
        QRgb selected, other;
        bool alike;
    } cases[] = {{kRed, kWhite, false},
                 {kWhite, kRed, false},
                 {qRgb(255, 4, 0), qRgb(255, 0, 8), true},
                 {qRgb(200, 201, 200), qRgb(201, 200, 203), true},  // the hue of a grey is noise
                 {kRed, kRed & RGB_MASK, false},
                 {0, 0xff000000, false},
                 {0, kRed & RGB_MASK, true}};
    for (const auto& c : cases) {
        // Only a frame is selected; most of its box is blue.
        QImage layer = NewPicture(100, 40, kBlue);
        CObjSelect frame;
        frame.SelectRect(QRect(0, 0, 40, 40), Combine::New, layer.rect());
        // Leaves a frame 2 pixels wide: 1600 - 1296 = 304 selected pixels around 1296 blue ones.
        // Taking the colour from the whole box would find blue, and the pixel at (20, 20) would
        // then be selected.
        frame.SelectRect(QRect(2, 2, 36, 36), Combine::Subtract, layer.rect());
        for (int y = 0; y < 40; ++y)
            for (int x = 0; x < 40; ++x)
                if (frame.HitTest({x, y})) layer.setPixel(x, y, c.selected);
        // A lone pixel far from the frame, which can be found only by searching the layer and not
        // by growing.
        layer.setPixel(80, 20, c.other);
        SelectSimilar(frame, layer);
        EXPECT_EQ(frame.HitTest({80, 20}), c.alike) << &c - cases;
        EXPECT_FALSE(frame.HitTest({20, 20})) << &c - cases;
    }
}

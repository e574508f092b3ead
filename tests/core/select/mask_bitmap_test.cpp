/*
 * Checks the mask's storage and the changes made to it: sizes, access by coordinates, cutting,
 * turning, stretching, blurring and smoothing. Small masks are written and read as text, where
 * each letter is a value of its own, so a pixel in the wrong place shows at once. Larger ones are
 * checked at single pixels whose values are worked out from the geometry.
 */
#include "core/select/mask_bitmap.h"

#include "core/picture/picture.h"
#include "drawn_mask.h"

TEST(MaskBitmap, KeepsWhatItHasWhenASizeIsRefused) {
    CMaskBitmap mask = MaskOf("#.#", {4, 5});
    // A side of zero, a negative side, one pixel more than the limit, and two sides that are both
    // too long. The second call also asks for another origin, which must not be taken over when
    // the size is refused.
    for (const QSize size : {QSize(0, 3), QSize(3, -1), QSize(kMaxPictureSide + 1, 1), QSize(60000, 60000)}) {
        EXPECT_FALSE(mask.CreateBlank(size.width(), size.height()));
        EXPECT_FALSE(mask.CreateBlank(QRect(QPoint(9, 9), size)));
        EXPECT_FALSE(mask.Stretch(size.width(), size.height()));
    }
    EXPECT_EQ(Drawn(mask), "#.#");
    EXPECT_EQ(mask.GetOrigin(), QPoint(4, 5));
    EXPECT_FALSE(mask.GrowTo(QRect(0, 0, 70000, 1)));
    EXPECT_EQ(Drawn(mask), "#.#");
}

TEST(MaskBitmap, ReadsNothingAndWritesNothingOutside) {
    CMaskBitmap mask = MaskOf("##/##", {10, 20});
    for (const QPoint p : {QPoint(-1, 0), QPoint(2, 0), QPoint(0, -1), QPoint(0, 2)}) {
        mask.SetPixel(p.x(), p.y(), 7);
        EXPECT_EQ(mask.GetPixel(p.x(), p.y()), 0);
    }
    EXPECT_EQ(Drawn(mask), "##/##");
    // `GetPixel` counts from the mask's own corner, `ValueAt` from the same zero as the origin:
    // (11, 21) is the pixel (1, 1) of this mask, and (12, 21) is past its right side.
    EXPECT_EQ(mask.ValueAt(11, 21), 255);
    EXPECT_EQ(mask.ValueAt(12, 21), 0);
}

TEST(MaskBitmap, CutsGrowsAndTrimsInPlace) {
    const CMaskBitmap mask = MaskOf("ab/cd", {3, 3});
    // The cut begins one column left of the mask, in its second row, and ends one row below it;
    // what the mask doesn't cover reads as 0.
    const CMaskBitmap part = mask.CopyRect(QRect(2, 4, 3, 2));
    EXPECT_EQ(Drawn(part), ".cd/...");
    EXPECT_EQ(part.GetOrigin(), QPoint(2, 4));

    CMaskBitmap grown = mask;
    // The result is the box around both rectangles, from (2, 2) to (4, 4), and the old pixels keep
    // their places.
    ASSERT_TRUE(grown.GrowTo(QRect(2, 2, 1, 1)));
    EXPECT_EQ(Drawn(grown), ".../.ab/.cd");
    grown.Trim();
    EXPECT_EQ(Drawn(grown), "ab/cd");
    EXPECT_EQ(grown.GetOrigin(), QPoint(3, 3));

    CMaskBitmap empty = MaskOf(".../...");
    empty.Trim();
    EXPECT_FALSE(empty.IsValid());
}

TEST(MaskBitmap, TurnsAndStretches) {
    struct Case {
        const char* name;
        void (*change)(CMaskBitmap&);
        const char* expected;
    };
    // Stretching repeats whole values: a mixture of 'a' and 'b' would be 15 and be drawn as '?'.
    const Case cases[] = {
        {"clockwise", [](CMaskBitmap& m) { m.Rotate90Clockwise(); }, "da/eb/fc"},
        {"counter-clockwise", [](CMaskBitmap& m) { m.Rotate90CounterClockwise(); }, "cf/be/ad"},
        {"90", [](CMaskBitmap& m) { m.Rotate(90); }, "da/eb/fc"},
        {"180", [](CMaskBitmap& m) { m.Rotate(180); }, "fed/cba"},
        {"-90", [](CMaskBitmap& m) { m.Rotate(-90); }, "cf/be/ad"},
        {"360", [](CMaskBitmap& m) { m.Rotate(360); }, "abc/def"},
        {"wider", [](CMaskBitmap& m) { m.Stretch(6, 2); }, "aabbcc/ddeeff"},
        {"one column", [](CMaskBitmap& m) { m.Stretch(1, 4); }, "b/b/e/e"},
    };
    for (const Case& c : cases) {
        CMaskBitmap mask = MaskOf("abc/def", {7, 8});
        c.change(mask);
        EXPECT_EQ(Drawn(mask), c.expected) << c.name;
        EXPECT_EQ(mask.GetOrigin(), QPoint(7, 8)) << c.name;
    }
}

TEST(MaskBitmap, TurnsByAnyAngle) {
    CMaskBitmap square(QRect(0, 0, 100, 100));
    square.Fill(255);
    for (const int degrees : {45, 135}) {
        CMaskBitmap turned = square;
        ASSERT_TRUE(turned.Rotate(degrees));
        // The box of a square turned by 45 degrees is 100 * 1.414 = 141.4 wide, rounded up. The
        // area stays about 10000, while the corners of the box are empty.
        EXPECT_EQ(turned.GetRect().size(), QSize(142, 142)) << degrees;
        EXPECT_NEAR(Selected(turned), 10000, 100) << degrees;
        EXPECT_EQ(turned.GetPixel(0, 0), 0);
        EXPECT_EQ(turned.GetPixel(71, 2), 255);
    }
    // A bar that points right points down and to the right after a turn by 30 degrees clockwise.
    CMaskBitmap bar(QRect(0, 0, 101, 101));
    for (int x = 50; x < 101; ++x) bar.SetPixel(x, 50, 255);
    ASSERT_TRUE(bar.Rotate(30));
    const QPoint middle(bar.GetWidth() / 2, bar.GetHeight() / 2);
    int hits = 0;
    // At 40 pixels from the middle the bar should pass 40 * cos 30° = 35 to the right and 40 * sin
    // 30° = 20 down. It is one pixel thick, so a row more or less is allowed for rounding.
    for (int dy = -1; dy <= 1; ++dy) hits += bar.GetPixel(middle.x() + 35, middle.y() + 20 + dy) == 255;
    EXPECT_GT(hits, 0);
}

TEST(MaskBitmap, Blurs) {
    CMaskBitmap spot(QRect(0, 0, 7, 7));
    spot.SetPixel(3, 3, 255);
    CMaskBitmap blurred = spot;
    // The single 255 is shared among 9 pixels: 28.3, cut to 28.
    blurred.BoxBlur(3);
    for (int y = 0; y < 7; ++y)
        for (int x = 0; x < 7; ++x)
            EXPECT_EQ(blurred.GetPixel(x, y), std::abs(x - 3) <= 1 && std::abs(y - 3) <= 1 ? 28 : 0);
    blurred = spot;
    blurred.BoxBlurInward(3);
    EXPECT_EQ(blurred.GetPixel(2, 4), 28);

    // Repeated edges keep a full mask full; zeros around it soften it inward.
    CMaskBitmap full(QRect(0, 0, 8, 8));
    full.Fill(255);
    CMaskBitmap outward = full, inward = full, tooWide = full;
    outward.BoxBlur(4);
    inward.BoxBlurInward(4);
    tooWide.BoxBlurInward(80);
    EXPECT_EQ(Selected(outward), 64);
    EXPECT_EQ(outward.GetPixel(0, 0), 255);
    // An even window has one more pixel before than behind.
    EXPECT_EQ(inward.GetPixel(0, 4), 127);
    // The window of 4 reaches from x - 2 to x + 1. At column 0 two of its four pixels are on the
    // mask, 255 * 2 / 4 = 127, and at column 7 three are, which gives 191.
    EXPECT_EQ(inward.GetPixel(7, 4), 191);
    EXPECT_EQ(inward.GetPixel(4, 4), 255);
    // The widest window is the mask itself.
    EXPECT_EQ(tooWide.GetPixel(0, 0), 63);
    // With a window of 8, the corner sees 4 of 8 pixels in each direction, a quarter of 255, or
    // 63, while the window at (4, 4) covers exactly the whole mask.
    EXPECT_EQ(tooWide.GetPixel(4, 4), 255);
}

TEST(MaskBitmap, MajorityLooksRightAndDown) {
    CMaskBitmap mask = MaskOf("abbb/acbb/accc");
    mask.SmoothMajority(1, 2, 2);
    // In columns 1 and 2, rows 0 and 1 hold three 'b' and one 'c', and rows 1 and 2 hold three 'c'
    // and one 'b'. The column of 'a' on the left must not win.
    EXPECT_EQ(mask.GetPixel(0, 0), ValueOf('b'));
    EXPECT_EQ(mask.GetPixel(0, 1), ValueOf('c'));
    // With no pixel to the right, a pixel stays.
    EXPECT_EQ(mask.GetPixel(3, 2), ValueOf('c'));
}

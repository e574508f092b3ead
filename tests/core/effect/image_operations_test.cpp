/*
 * Checks effects that recolour or combine whole pictures: colour adjustment, vignette, applying
 * one picture to another, and reduction to two colours. Most tests put one pixel or a short row
 * through an effect and compare exact values. Others send ramps of hue or level through it and
 * look for jumps between neighbours, which would show as edges in a smooth picture. The effects
 * write into the picture they are given.
 */
#include <gtest/gtest.h>

#include <QColor>

#include "core/effect/apply_image.h"
#include "core/effect/color_adjustment.h"
#include "core/effect/two_colors.h"
#include "core/effect/vignette.h"
#include "core/promises.h"

TEST(ColorAdjustment, SingleColours) {
    // For brightness and contrast 100 is neutral: 150 makes 100 into 150 and holds 200 at 255, and
    // a contrast of 50 halves the distance from 128, so 200 becomes 164. A hue of 150 is half a
    // turn, from red to cyan. Saturation is the distance from the largest channel: at 50, the
    // pixel 200, 100, 50 becomes 200, 150, 125.
    const struct {
        // A tint for one colour leaves the others alone, and greys too, as they belong to none.
        // Lightness scales dark channels but moves light ones towards white: at 150, 64 becomes
        // 96, and 200 goes half the way to 255.
        ColorAdjustment values;
        QRgb before, after;
    } cases[] = {
        {{}, qRgba(9, 130, 255, 40), qRgba(9, 130, 255, 40)},
        {{.brightness = 150}, qRgba(100, 200, 10, 40), qRgba(150, 255, 15, 40)},
        {{.lightness = 150}, qRgb(64, 128, 200), qRgb(96, 192, 227)},
        {{.red = {.hue = 150}}, qRgb(255, 0, 0), qRgb(0, 255, 255)},
        {{.red = {.hue = 150}}, qRgb(9, 200, 0), qRgb(9, 200, 0)},
        {{.green = {.hue = 150}}, qRgb(0, 255, 0), qRgb(255, 0, 255)},
        {{.blue = {.hue = 150}}, qRgb(0, 0, 255), qRgb(255, 255, 0)},
        {{.green = {.saturation = 0}, .blue = {.saturation = 0}}, qRgb(200, 0, 0), qRgb(200, 0, 0)},
        {{.green = {.saturation = 0}, .blue = {.saturation = 0}}, qRgb(40, 180, 180), qRgb(180, 180, 180)},
        {{.red = {.saturation = 0}}, qRgb(200, 200, 0), qRgb(200, 200, 100)},  // half of it is green's
        {{.all = {.saturation = 50}}, qRgb(200, 100, 50), qRgb(200, 150, 125)},
        {{.all = {.contrast = 50}}, qRgb(200, 200, 200), qRgb(164, 164, 164)},
        {{.all = {.contrast = 150}}, qRgb(60, 128, 200), qRgb(26, 128, 236)},
        {{.blue = {.contrast = 50}}, qRgb(100, 100, 100), qRgb(100, 100, 100)},
        {{.red = {.contrast = 200}}, qRgb(200, 100, 100), qRgb(225, 91, 91)},
        {{.shadows = 101}, qRgb(128, 128, 128), qRgb(128, 128, 128)},
        {{.highlights = 101}, qRgb(128, 128, 128), qRgb(129, 129, 129)},
        {{.toneLevels = 100}, qRgb(200, 254, 100), qRgb(127, 254, 0)},
        {{.saturationLevels = 100}, qRgb(200, 200, 200), qRgb(127, 127, 127)},
        {{.valueLevels = 100}, qRgb(255, 0, 0), qRgb(254, 0, 0)},
        {{.greyBrightness = 200}, qRgb(30, 60, 90), qRgb(28, 56, 84)},
        {{.greyContrast = 200}, qRgb(100, 100, 100), qRgb(84, 84, 84)},
        {{.greyStretch = 150}, qRgb(100, 100, 100), qRgb(99, 99, 99)},
        {{.greyStretch = 150}, qRgb(210, 210, 210), qRgb(232, 232, 232)},
        {{.greyStretch = 130}, qRgb(164, 164, 164), qRgb(176, 176, 176)},  // no jump at the threshold
        {{.greyStretch = 130}, qRgb(165, 165, 165), qRgb(177, 177, 177)},
    };
    for (const auto& c : cases) {
        QImage picture = PictureOf({c.before});
        AdjustColors(picture, c.values);
        // The distance from the first case is its index, which names the failing one; this needs c
        // to be a reference.
        EXPECT_EQ(picture.pixel(0, 0), c.after) << &c - cases;
    }
}

TEST(ColorAdjustment, OneColourEndsWithoutAnEdge) {
    // One pixel for each degree of hue. The channels span about 70 levels and cross them in 60
    // degrees, so the ramp itself rises by little more than 1 a pixel.
    const QImage round = Painted(360, 1, [](int x, int) { return QColor::fromHsv(x, 100, 180).rgb(); });
    using Tint = ColorAdjustment::Tint;
    for (const auto color : {&ColorAdjustment::red, &ColorAdjustment::green, &ColorAdjustment::blue})
        for (const Tint tint :
             {Tint{.hue = 125}, {.saturation = 0}, {.saturation = 200}, {.contrast = 0}, {.contrast = 200}}) {
            ColorAdjustment values;
            values.*color = tint;
            QImage after = round;
            AdjustColors(after, values);
            // Without this a tint that did nothing would pass as smooth.
            EXPECT_NE(after, round);
            for (const auto channel : std::initializer_list<int (*)(QRgb)>{qRed, qGreen, qBlue})
                EXPECT_LT(Steepest(Along(after, {0, 0}, {359, 0}, channel)), 16)
                    << tint.hue << ' ' << tint.saturation << ' ' << tint.contrast;
        }
}

TEST(ColorAdjustment, SingleColoursTogetherCutNoEdge) {
    // Each row runs through the levels of one channel.
    const QImage ramps = Painted(256, 3 * 18 * 18, [](int x, int y) {
        // Both run from 0 to 255 in 18 steps of 15. Row 200, for example, has one = 180 and other
        // = 45, and blue is the channel that runs. The 972 rows thus cover all pairs of the two
        // for each channel.
        const int one = y / 3 % 18 * 15, other = y / (3 * 18) * 15;
        return y % 3 == 0 ? qRgb(x, one, other) : y % 3 == 1 ? qRgb(other, x, one) : qRgb(one, other, x);
    });
    const ColorAdjustment cases[] = {
        {.green = {.saturation = 0}, .blue = {.saturation = 0}},
        {.red = {.hue = 150}},
        {.red = {.saturation = 200}, .blue = {.saturation = 0}},
        {.red = {.hue = 125}, .green = {.hue = 170, .saturation = 200}, .blue = {.hue = 50}},
        {.red = {.contrast = 200}, .green = {.contrast = 0}, .blue = {.saturation = 200, .contrast = 200}},
    };
    for (const ColorAdjustment& values : cases) {
        QImage after = ramps;
        AdjustColors(after, values);
        // Neighbours differ by one level before the adjustment, so 8 is also the most that a level
        // may be stretched.
        int steepest = 0;
        for (int y = 0; y < after.height(); ++y)
            for (const auto channel : std::initializer_list<int (*)(QRgb)>{qRed, qGreen, qBlue})
                steepest = std::max(steepest, Steepest(Along(after, {0, y}, {255, y}, channel)));
        EXPECT_LE(steepest, 8) << &values - cases;
    }
}

TEST(ColorAdjustment, EachStretchSpreadsItsOwnTones) {
    // How much farther apart two dark greys and two light ones have come, as the sign of it.
    const struct {
        ColorAdjustment values;
        int dark, light;
    } cases[] = {
        {{.whiteStretch = 150}, +1, +1}, {{.shadows = 150}, -1, +1},   {{.shadows = 50}, +1, -1},
        {{.highlights = 150}, +1, -1},   {{.highlights = 50}, -1, +1}, {{.contrast = 50}, -1, -1},
    };
    for (const auto& c : cases) {
        QImage picture = GrayRamp();
        AdjustColors(picture, c.values);
        const std::vector<int> greys = GreensOf(picture);
        // The gap is 64 before the adjustment. A contrast of 50 brings it to about 32, and the
        // negative sign turns this into a gain.
        EXPECT_GT(c.dark * (greys[96] - greys[32] - 64), 3) << &c - cases;
        EXPECT_GT(c.light * (greys[200] - greys[136] - 64), 3) << &c - cases;
    }
}

TEST(Vignette, TonesEverywhereAndLightOutside) {
    const auto drawn = [](QRgb color, const Vignette& vignette) {
        QImage picture = NewPicture(400, 300, color);
        DrawVignette(picture, vignette);
        return picture;
    };
    const QRgb grey = qRgb(100, 100, 100);
    // Without gain the toning is even, with no trace of the ellipse.
    EXPECT_EQ(drawn(grey, {.white = 100}), NewPicture(400, 300, qRgb(201, 201, 201)));
    EXPECT_EQ(drawn(grey, {.white = 100, .black = 100}), NewPicture(400, 300, qRgb(0, 0, 0)));
    // What it darkens sets in by degrees.
    for (const auto& [unwhiten, color] : {std::pair(1, qRgb(200, 99, 0)),
                                          {50, qRgb(241, 91, 0)},
                                          {100, qRgb(255, 83, 0)},
                                          {200, qRgb(255, 83, 0)}})
        EXPECT_EQ(drawn(qRgb(200, 100, 0), {.unwhiten = unwhiten}).pixel(0, 0), color) << unwhiten;
    // With no width there is nothing to draw, so the toning is left out as well.
    EXPECT_EQ(drawn(grey, {.width = 0, .white = 100, .gain = 100}), NewPicture(400, 300, grey));

    // The ellipse ends at x = 300, and the light doubles over 111 pixels.
    const QImage lit = drawn(grey, {.gain = 100});
    EXPECT_EQ(lit.pixel(298, 150), grey);
    // 55 pixels past the end is half of the 111, and so half of the added light.
    EXPECT_NEAR(qRed(lit.pixel(355, 150)), 150, 2);
    EXPECT_NEAR(qRed(lit.pixel(200, 20)), 150, 2);
    // The two pixels lie 58 rows above and below row 120. An upright ellipse centred there would
    // treat them alike, so the difference tells which way it leans.
    const QImage tilted = drawn(grey, {.height = 20, .tilt = 104, .up = 120, .gain = 100});
    EXPECT_EQ(tilted.pixel(260, 62), grey);
    EXPECT_NE(tilted.pixel(260, 178), grey);
    // From x = 50 to x = 150.
    const QImage moved = drawn(grey, {.width = 50, .across = 50, .gain = 100});
    for (const int x : {45, 55, 145, 155}) EXPECT_EQ(moved.pixel(x, 150) == grey, x > 50 && x < 150) << x;
    // As light beside it as where it is centred.
    EXPECT_EQ(moved.pixel(205, 150), drawn(grey, {.width = 50, .gain = 100}).pixel(305, 150));
}

TEST(ApplyImage, BlendsAndWrites) {
    // The source is one pixel wide and the target three, yet all three must come out alike, so the
    // small pictures are repeated.
    const ApplyOperand source{GraysOf({200})}, merge{GraysOf({100, 100})};
    // Multiplying gives 200 * 100 / 255 = 78. Lower opacity goes back towards the merge picture
    // and not towards the target: 88 lies between 78 and 100, and the target's 9 has no part in
    // it. With a channel of 1 just red is written, and with 4 the colours stay at 9.
    const struct {
        Blend mode;
        int opacity;
        ApplyOperand merge;
        QRgb after;
    } cases[] = {
        {Blend::Multiply, 100, merge, qRgb(78, 78, 78)},
        {Blend::Multiply, 50, merge, qRgb(88, 88, 88)},
        {Blend::Normal, 50, merge, qRgb(150, 150, 150)},
        {Blend::None,
         100,
         {.picture = GraysOf({1, 55}), .part = {1, 0, 5, 5}, .invert = true},
         qRgb(200, 200, 200)},
        {Blend::Multiply, 100, {.picture = merge.picture, .channel = 1}, qRgb(78, 9, 9)},
        {Blend::Multiply, 100, {.picture = merge.picture, .channel = 4}, qRgb(9, 9, 9)},
    };
    for (const auto& c : cases) {
        QImage target = GraysOf({9, 9, 9});
        ApplyImage(target, source, c.merge, c.mode, c.opacity);
        EXPECT_EQ(PixelsOf(target), std::vector(3, c.after)) << &c - cases;
    }
}

TEST(ApplyImage, ASoftEdgeStaysSoft) {
    QImage target = GraysOf({100, 100, 100, 100});
    // Black at alpha 0, 1, 128 and 255 over 100: the half-clear pixel leaves 100 * 127 / 255, cut
    // to 49. The target is also its own merge picture.
    ApplyImage(target, {PictureOf({0, 0x01000000, 0x80000000, 0xff000000})}, {target}, Blend::Multiply, 100);
    EXPECT_EQ(target, GraysOf({100, 99, 49, 0}));
}

TEST(TwoColors, BandsOfGrey) {
    TwoColorOptions options{.foreground = qRgb(255, 0, 0), .background = qRgb(0, 0, 255), .opacity = 100};
    QImage picture = GraysOf({30, 60, 100});
    ComposeTwoColors(picture, options);
    EXPECT_EQ(picture, PictureOf({qRgb(0, 0, 0), qRgb(255, 0, 0), qRgb(28, 0, 57)}));
    // Half opacity gives the mean of the picture and the full result above: 100 and 28 make 64,
    // 100 and 0 make 50. Alpha stays at 77, and a clear pixel stays clear.
    options.opacity = 50;
    picture = PictureOf({qRgba(100, 100, 100, 77), 0});
    ComposeTwoColors(picture, options);
    EXPECT_EQ(picture, PictureOf({qRgba(64, 50, 78, 77), 0}));
}

TEST(TwoColors, TheStepMovesTheBandsAndTheModeBlendsThem) {
    TwoColorOptions options{.foreground = qRgb(255, 0, 0), .step = 6, .opacity = 100};
    QImage picture = GraysOf({60, 120, 180});
    ComposeTwoColors(picture, options);
    EXPECT_EQ(picture, PictureOf({qRgb(0, 0, 0), qRgb(255, 0, 0), qRgb(0, 0, 0)}));
    options.modeRow = 3;  // 正片叠底
    picture = GraysOf({120});
    ComposeTwoColors(picture, options);
    // The red band is multiplied by the grey beneath it: 255 * 120 / 255 is 120, and the other
    // channels stay at 0.
    EXPECT_EQ(picture.pixel(0, 0), qRgb(120, 0, 0));
}

/*
 * Checks how a target picture takes over the hue, saturation, value, grey, steps or light of a
 * reference picture, and how a reference is loaded from disk. The pixel tests go through one
 * helper that switches on a single aspect, builds a new reference from the given picture and
 * returns a changed copy, so no state passes between tests. Inputs are drawn so that the number of
 * pixels at each level is known, because the imitation works from such counts. Some tests pin
 * exact bytes, while others bound smoothness, order or alpha. The reader test depends on its
 * order, since its steps overwrite one file.
 */
#include "core/imitate/imitation.h"

#include <gtest/gtest.h>

#include <QColor>
#include <QFile>
#include <QTemporaryDir>

#include "core/promises.h"

namespace {

using Aspect = AspectOptions ImitationOptions::*;
using O = ImitationOptions;

// 40 × 30 gives 1200 pixels of one colour, far more than the three that a level needs to be
// listed.
QImage Flat(QRgb color) {
    return NewPicture(40, 30, color);
}

// The first pixel is the one that a case looks at.
QImage FlatWith(QRgb color, QRgb first) {
    QImage picture = Flat(color);
    // A single pixel is too rare to be listed, so the flat colour remains the target's commonest
    // level while this pixel shows what happens to a level beside it.
    picture.setPixel(0, 0, first);
    return picture;
}

// Every grey; one of them is a little commoner than the others.
QImage RampAround(int commonest) {
    QImage picture = GrayRamp(30);
    // Recolouring one pixel of the next column gives the chosen grey 31 pixels and its neighbour
    // 29, against 30 for the rest. The column commonest + 1 must exist, so 254 is the highest
    // usable argument.
    picture.setPixel(commonest + 1, 29, Grey(commonest));
    return picture;
}

// The target comes by value, and QImage copies on write, so the caller's picture stays as it was
// and can be compared with the result.
QImage Imitated(QImage picture, const QImage& reference, Aspect aspect, int mode, int tendency = 0) {
    ImitationOptions options;
    // The other aspects keep their defaults, so a difference in the result can be traced to this
    // one aspect and mode.
    options.*aspect = {true, mode, tendency};
    ImitatePicture(picture, ImitationReference(reference), options);
    return picture;
}

// Modes are tried from 0 up to the count minus one. An aspect that gains a mode needs its count
// raised here, or the three tests that loop over this table pass the new mode by.
const std::pair<Aspect, int> kModeCounts[] = {{&O::hue, 5},  {&O::saturation, 3}, {&O::value, 3},
                                              {&O::grey, 4}, {&O::step, 4},       {&O::light, 5}};

}  // namespace

// Builds the lists from bare counts, without a picture, so that the threshold and the ties can be
// set exactly.
TEST(ImitationStats, ListLevelsOfThreePixelsOrMore) {
    std::array<int, 256> counts{};
    // Two pixels are one too few: level 10 is left out, which is why the lowest level below is 40.
    counts[10] = 2;
    counts[40] = 30000;
    // Two levels tie for the rarest. The lower one, 200, is expected to win.
    counts[200] = counts[220] = 20000;
    const ListedLevels levels(counts);
    EXPECT_EQ(levels.mostFrequent, 40);
    EXPECT_EQ(levels.leastFrequent, 200);
    EXPECT_EQ(std::pair(levels.lowest, levels.highest), std::pair(40, 220));
    // Floor gives the highest listed level that is not above its argument: 219 falls back to 200.
    // Below the lowest level it returns the lowest, so -1 gives 40, and arguments beyond 255 are
    // allowed, so 361 gives 220.
    for (const auto& [level, floor] : {std::pair(-1, 40), {199, 40}, {200, 200}, {219, 200}, {361, 220}})
        EXPECT_EQ(levels.Floor(level), floor) << level;
    // Colour 0 has alpha 0 as well, and fully transparent pixels are not counted, so 1200 of them
    // still leave the list empty.
    EXPECT_TRUE(ImitationStats::Of(Flat(0)).greys.IsEmpty());
}

TEST(Imitation, ChangesAPixelAsItsModeSays) {
    // Both colours have 200 as their largest and 40 as their smallest channel, so they differ in
    // hue alone and a full change of hue must land exactly on the other one.
    const QRgb red = qRgb(200, 40, 40), blue = qRgb(40, 40, 200);
    // A value in mode 0 moves towards its match by the match's own share of 255: grey 100 against
    // 200 gives 100 + 100 * 200 / 255 = 178. In the pink case a full move to hue 340 would give a
    // blue of 85, and 85 * 182 / 255 leaves 60. Cases with a grey target or a grey reference
    // expect no change of hue, since grey has none to give or to move.
    const struct {
        Aspect aspect;
        int mode, tendency;
        QImage target, reference;
        QRgb first;
    } cases[] = {
        {&O::hue, 0, 0, Flat(red), Flat(blue), blue},
        {&O::hue, 0, 0, Flat(Grey(90)), Flat(blue), Grey(90)},
        {&O::hue, 0, 0, Flat(blue), Flat(Grey(90)), blue},
        {&O::hue, 1, 0, Flat(red), Flat(blue), blue},
        {&O::hue, 2, 0, Flat(red), Flat(blue), red},
        // Hue 0 moves by -20: to a pink, by the weight 182.
        {&O::hue, 4, 0, FlatWith(qRgb(255, 86, 0), qRgb(255, 0, 0)), Flat(qRgb(255, 0, 0)), qRgb(255, 0, 60)},
        {&O::saturation, 0, 0, Flat(qRgb(200, 100, 100)), Flat(qRgb(90, 0, 0)), qRgb(200, 0, 0)},
        {&O::saturation, 1, 0, Flat(red), Flat(Grey(90)), red},
        {&O::value, 0, 0, FlatWith(Grey(100), Grey(110)), RampAround(120), Grey(138)},
        {&O::value, 0, 0, Flat(Grey(100)), Flat(Grey(200)), Grey(178)},
        {&O::value, 0, 3, Flat(Grey(70)), Flat(Grey(200)), Grey(171)},
        {&O::value, 0, 1, Flat(Grey(180)), Flat(Grey(20)), Grey(180)},
        {&O::value, 2, 2, Flat(Grey(170)), Flat(Grey(20)), Grey(52)},
        {&O::grey, 1, 0, FlatWith(Grey(100), qRgb(60, 50, 30)), Flat(Grey(200)), qRgb(80, 67, 40)},
        {&O::grey, 1, 0, Flat(Grey(100)), Flat(Grey(200)), Grey(100)},
        {&O::grey, 2, 0, Flat(Grey(100)), Flat(Grey(200)), Grey(139)},
        {&O::grey, 2, 3, Flat(Grey(70)), Flat(Grey(200)), Grey(121)},
        {&O::grey, 3, 0, Flat(Grey(100)), Flat(Grey(200)), Grey(50)},
        {&O::step, 2, 0, Flat(Grey(50)), Flat(qRgb(255, 0, 0)), qRgb(118, 33, 33)},
        {&O::light, 3, 0, Flat(red), Flat(blue), qRgb(200, 120, 120)},
    };
    // Only the first pixel is compared. The pointer difference in the message is the index of the
    // failing case, counted from 0.
    for (const auto& c : cases)
        EXPECT_EQ(Imitated(c.target, c.reference, c.aspect, c.mode, c.tendency).pixel(0, 0), c.first)
            << "case " << &c - cases;
}

TEST(Imitation, ADarkPictureKeepsItsDetailBesideABrightOne) {
    // Four greys repeat across the 40 columns, so each of them covers 300 pixels and none is
    // commoner than another.
    const auto stripes = [](int darkest, int apart) {
        QImage picture = Flat(0);
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x) picture.setPixel(x, y, Grey(darkest + x % 4 * apart));
        return picture;
    };
    // The target holds 40, 50, 60 and 70, the reference 165, 195, 225 and 255. The first stripe
    // becomes 40 + (165 - 40) * 165 / 255 = 120, and the last has the full weight and reaches 255.
    const QImage result = Imitated(stripes(40, 10), stripes(165, 30), &O::value, 0);
    // Each stripe moves towards the reference's stripe of its rank, by that stripe's value as the weight.
    for (const auto& [x, grey] : {std::pair(0, 120), {1, 160}, {2, 205}, {3, 255}})
        EXPECT_EQ(result.pixel(x, 0), Grey(grey));
}

TEST(Imitation, APictureOnBlackKeepsItsLevelsApart) {
    // Black covers 37 of the 40 columns and is by far the commonest level; the greys 40, 70 and
    // 100 have one column each.
    QImage target = Flat(Grey(0));
    for (int y = 0; y < 30; ++y)
        for (int x = 0; x < 3; ++x) target.setPixel(x, y, Grey(40 + 30 * x));
    const QImage result = Imitated(target, RampAround(128), &O::value, 2);
    // Black has to stay black although the reference's commonest level is 128.
    EXPECT_EQ(result.pixel(9, 0), Grey(0));
    // The three greys started 30 apart and must still be more than 20 apart, in the same order.
    for (int x = 0; x < 2; ++x) EXPECT_LT(qRed(result.pixel(x, 0)) + 20, qRed(result.pixel(x + 1, 0)));
}

// Where levels are matched by rank, since the reference is mostly black.
TEST(Imitation, AFogStaysWholeAndADarkPictureKeepsItsBlacks) {
    // The upper half is black and the lower half holds each grey once per row, so black outweighs
    // the other levels by far.
    const QImage reference = Painted(256, 30, [](int x, int y) { return Grey(y < 15 ? 0 : x); });
    // The target has one column per level, so the top row of the result reads as the curve from
    // old level to new.
    const auto levels = [&](int lowest, int count) {
        const QImage target = Painted(count, 30, [=](int x, int) { return Grey(lowest + x); });
        return GreensOf(Imitated(target, reference, &O::value, 0).copy(0, 0, count, 1));
    };
    // The fog covers 178 to 182, the dark picture 1 to 20.
    const std::vector<int> fog = levels(178, 5), dark = levels(1, 20);
    EXPECT_LE(Steepest(fog), 8);
    // The fog spanned 4 levels before, so its contrast has to grow, while the line above keeps it
    // from being torn apart.
    EXPECT_GT(fog.back(), fog.front() + 4);
    EXPECT_LT(dark.front(), 5);
    EXPECT_GT(dark.back(), 100);
}

TEST(Imitation, SaturationMovesTowardsTheReference) {
    // Red is forced to 255 while green and blue keep the ramp's level, so a lower green means a
    // stronger saturation.
    const auto reds = [](int commonest) {
        QImage picture = RampAround(commonest);
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                picture.setPixel(x, y, picture.pixel(x, y) | qRgb(255, 0, 0));
        return picture;
    };
    const auto green = [&](int own, int wanted) {
        // Column own holds the target's commonest level, and row 0 is clear of the pixel that
        // RampAround recolours in row 29.
        return qGreen(Imitated(reds(own), reds(wanted), &O::saturation, 0).pixel(own, 0));
    };
    // The commonest green of the reference is 100, which is more saturated than 150, so green has
    // to fall. The next line checks the opposite direction.
    EXPECT_LT(green(150, 100), 150);
    EXPECT_GT(green(100, 150), 100);
}

TEST(Imitation, AGreyRampStaysGreyAndSmooth) {
    QImage colorful = RampAround(128);
    // Clearing the blue byte turns each grey into a yellow of the same value, so the reference has
    // plenty of saturation that a grey target must not pick up.
    for (int x = 0; x < 256; ++x)
        for (int y = 0; y < colorful.height(); ++y)
            colorful.setPixel(x, y, colorful.pixel(x, y) & 0xffffff00);
    for (const auto& [aspect, count] : {std::pair(&O::saturation, 3), {&O::value, 3}, {&O::grey, 4}})
        for (int mode = 0; mode < count; ++mode)
            for (int tendency = 0; tendency < 4; ++tendency) {
                const QImage after = Imitated(RampAround(100), colorful, aspect, mode, tendency);
                for (int x = 1; x < 256; ++x) {
                    // Row 1 avoids the recoloured pixel in row 29, which would look like a step in
                    // the curve.
                    const QRgb c = after.pixel(x, 1);
                    // Equality with the grey of its own red proves that the three channels agree
                    // and that the pixel is opaque.
                    ASSERT_EQ(c, Grey(qRed(c))) << mode << ' ' << tendency << ' ' << x;
                    ASSERT_NEAR(qRed(c), qRed(after.pixel(x - 1, 1)), 8)
                        << mode << ' ' << tendency << ' ' << x;
                }
            }
}

TEST(Imitation, ARoundOfHuesGetsNoEdgeBetweenItsSectors) {
    // Every hue, and one of them more often than the others.
    const auto round = [](int commonest) {
        QImage picture = NewPicture(360, 60);
        for (int y = 0; y < 60; ++y)
            for (int x = 0; x < 360; ++x) {
                // Sixty pixels of the last row take the chosen hue, which doubles the 60 that its
                // column already has.
                const int hue = y == 59 && x >= 300 ? commonest : x;
                // The half degree keeps a hue in the middle of its whole degree, so that rounding
                // cannot push it into the neighbouring one. The upper 30 rows are dark and the
                // others bright.
                picture.setPixel(x, y, QColor::fromHsvF((hue + 0.5f) / 360, 0.9f, y < 30 ? 0.4f : 1).rgb());
            }
        return picture;
    };
    for (int mode = 0; mode < 5; ++mode) {
        const QImage after = Imitated(round(62), round(110), &O::hue, mode);
        // One row is taken from each brightness. Adding 540 before the remainder centres the
        // difference on 180, so the step from 359 to 2 counts as 183, three degrees, and not as a
        // jump round the circle.
        for (const int y : {0, 30})
            for (int x = 1; x < 360; ++x)
                ASSERT_NEAR((after.pixelColor(x, y).hue() - after.pixelColor(x - 1, y).hue() + 540) % 360,
                            180, 8)
                    << mode << ' ' << x;
    }
}

TEST(Imitation, EdgesAreLitAndSharpened) {
    QImage edge = Flat(Grey(100));
    for (int y = 0; y < 30; ++y)
        for (int x = 20; x < 40; ++x) edge.setPixel(x, y, Grey(110));
    // Column 20 is the first of the lighter side, where the grey rises from 100 to 110.
    const auto beside = [&](Aspect aspect, int mode) {
        return qRed(Imitated(edge, Flat(Grey(255)), aspect, mode).pixel(20, 15));
    };
    // Light modes 2 and 1 raise the 110 by 16 and by 13. Of the step modes, 3 leaves the pixel
    // alone and 1 draws it towards the darker side.
    EXPECT_EQ(beside(&O::light, 2), 126);
    EXPECT_EQ(beside(&O::light, 1), 123);
    EXPECT_EQ(beside(&O::step, 3), 110);
    EXPECT_LT(beside(&O::step, 1), 106);
}

TEST(Imitation, EachLightAndEachStepDoesWhatItIsCalled) {
    const QImage bar = Painted(96, 48, [](int x, int) { return Grey(x >= 32 && x < 64 ? 160 : 100); });
    const auto at = [](const QImage& p, int x) { return LevelAt(p, x, 24); };
    // The inner lambda copies the aspect, because the parameter is gone by the time the returned
    // function runs.
    const auto inMode = [](Aspect aspect) {
        return [aspect](QImage& p, int mode) { p = Imitated(p, GrayRamp(30), aspect, mode); };
    };
    // Only a picture that is rough all over has a slope to speak of.
    const QImage rough = Painted(96, 48, [](int x, int) { return Grey(x < 48 ? 100 : 60 + x % 8 * 15); });
    ExpectEachAloneKeepsItsPromise(
        {"None", "Glass", "Texture", "CrackedPlaster", "Intensified"}, inMode(&O::light),
        {{u"Glass", "a broad sheen around a rising edge, a broad shade around a falling one", bar,
          [&](auto& p) { return at(p, 22) > 108 && at(p, 42) > 168 && at(p, 54) < 152 && at(p, 74) < 92; }},
         {u"Texture", "a fine ridge and a fine groove, and nothing beside them", bar,
          [&](auto& p) { return at(p, 32) > 175 && at(p, 64) < 85 && at(p, 28) == 100 && at(p, 60) == 160; }},
         {u"CrackedPlaster", "a dark crack within an even surface", bar,
          [&](auto& p) {
              // The darkest point is sought between columns 36 and 60, inside the bar, and both
              // ends must stay light. A bar that darkened as a whole would fail.
              return Least(Along(p, {36, 24}, {60, 24})) < 130 && at(p, 36) > 150 && at(p, 60) > 150;
          }},
         {u"Intensified", "rough places get lighter, even ones stay, nothing gets darker", rough,
          [&](auto& p) {
              // Columns 64 to 95 lie wholly in the rough half and clear of its border at 48, while
              // column 10 stands for the even half.
              const QRect right(64, 0, 32, 48);
              return MeanOf(p, LevelOf, right) > MeanOf(rough, LevelOf, right) + 5 && at(p, 10) == 100 &&
                     std::ranges::equal(GreensOf(p), GreensOf(rough), std::greater_equal()) &&
                     Peaks(Along(p, {60, 24}, {95, 24}), 108) >= 3;
          }}});
    ExpectEachAloneKeepsItsPromise(
        {"None", "Diffused", "Strengthened", "StrengthenedMean"}, inMode(&O::step),
        {{u"Diffused", "edges melt into both sides, surfaces stay", bar,
          [&](auto& p) {
              // The bar begins at column 32: 29 and 34 lie close to that edge on either side, 20
              // and 48 are far enough away to stay untouched.
              return at(p, 29) > 108 && at(p, 34) < 150 && at(p, 20) == 100 && at(p, 48) == 160;
          }},
         {u"StrengthenedMean", "the light spreads far into the dark, and the edge stays", bar,
          [&](auto& p) { return at(p, 20) > 108 && at(p, 32) > at(p, 31) + 8 && at(p, 90) == 100; }}});
}

TEST(Imitation, HuesMoveInTheChosenTonesAlone) {
    using enum ImitateHueMode;
    // Three oranges of one hue: a light, a middle and a dark one.
    const QRgb oranges[] = {qRgb(255, 215, 195), qRgb(230, 155, 118), qRgb(130, 50, 10)};
    // Nine rows give each orange nine pixels, enough to be listed.
    const QImage target = Painted(3, 9, [&](int x, int) { return oranges[x]; });
    for (const auto& [mode, column] : {std::pair(Highlights, 0), {Midtones, 1}, {Shadows, 2}}) {
        // The reference is a yellow. Turning an orange towards it raises green, so a rise of more
        // than 4 marks the one column whose tone the mode selects.
        const QImage after = Imitated(target, Flat(qRgb(255, 220, 0)), &O::hue, static_cast<int>(mode));
        for (int x = 0; x < 3; ++x)
            EXPECT_EQ(qGreen(after.pixel(x, 0)) > qGreen(oranges[x]) + 4, x == column) << column << ' ' << x;
    }
}

// The reference is the picture itself, so that only the mode can move a level.
TEST(Imitation, EachLevelModeMovesTheLevelsItsOwnWay) {
    using enum ImitateLevelMode;
    // Every level; 128 is the commonest and 60 the rarest.
    const QImage greys =
        Painted(256, 30, [](int x, int y) { return Grey(y == 29 || (y == 28 && x == 60) ? 128 : x); });
    // The complement turns level x into 255 - x, and the mask then restores red and alpha to 255.
    // The largest minus the smallest channel is thus x again, so saturations have the same counts
    // as the greys.
    const QImage reds = Painted(256, 30, [&](int x, int y) { return ~greys.pixel(x, y) | qRgb(255, 0, 0); });
    const auto value = [&](ImitateLevelMode mode, int x) {
        return LevelAt(Imitated(greys, greys, &O::value, static_cast<int>(mode)), x, 0);
    };
    const auto saturation = [&](ImitateLevelMode mode, int x) {
        return ChromaOf(Imitated(reds, reds, &O::saturation, static_cast<int>(mode)).pixel(x, 0));
    };
    EXPECT_NEAR(value(Close, 200), 200, 1);
    EXPECT_NEAR(saturation(Close, 200), 200, 1);
    // What lies above the commonest level falls.
    EXPECT_LT(value(Reversed, 200), 180);
    EXPECT_LT(saturation(Reversed, 200), 180);
    // A balanced value lies between the two; a balanced saturation lifts the rarest towards the commonest.
    EXPECT_LT(value(Balanced, 110), value(Close, 110));
    EXPECT_LT(value(Reversed, 110), value(Balanced, 110));
    EXPECT_GT(saturation(Balanced, 60), 80);
}

TEST(Imitation, AnEvenPictureGetsNoFrame) {
    for (const auto& [aspect, count] : kModeCounts)
        for (int mode = 0; mode < count; ++mode) {
            // A translucent alpha of 99 is used so that a mode that forces opacity shows up as
            // well.
            const QImage after = Imitated(Flat(qRgba(200, 200, 200, 99)), GrayRamp(3), aspect, mode);
            // The result is compared with a flat picture of its own middle colour, so the level
            // may move but a border that differs from the inside may not appear.
            EXPECT_EQ(after, Flat(after.pixel(20, 15))) << mode;
            EXPECT_EQ(qAlpha(after.pixel(20, 15)), 99);
        }
    EXPECT_EQ(Imitated(Flat(Grey(200)), Flat(Grey(9)), &O::light, 2), Flat(Grey(200)));
}

TEST(Imitation, ACutOutKeepsItsShapeAndShowsNothingHidden) {
    const auto check = [](QSize size, Aspect aspect, int mode) {
        // The inspected part is 80 × 70 about the middle. For the small size that is the whole
        // picture, for the large one a window far from the sides.
        const QRect seen(size.width() / 2 - 40, size.height() / 2 - 35, 80, 70);
        const auto cutOut = [&](QRgb hidden) {
            // The area around the shape has alpha 0 but carries a colour, which must not leak into
            // visible pixels.
            QImage picture = NewPicture(size.width(), size.height(), hidden);
            for (int y = 20; y < 50; ++y)
                for (int x = 20; x < 60; ++x)
                    picture.setPixel(seen.topLeft() + QPoint(x, y), qRgba(200, 150, 100, x < 22 ? 99 : 255));
            return picture;
        };
        const auto before = PixelsOf(CopyRect(cutOut(0), seen));
        const auto after = PixelsOf(CopyRect(Imitated(cutOut(0), GrayRamp(3), aspect, mode), seen));
        const auto other = PixelsOf(CopyRect(Imitated(cutOut(0x0000ff00), GrayRamp(3), aspect, mode), seen));
        for (size_t i = 0; i < before.size(); ++i) {
            ASSERT_EQ(qAlpha(after[i]), qAlpha(before[i])) << mode;
            // Two runs differ only in the hidden colour. Visible pixels have to agree exactly;
            // where alpha is 0 the colour is free.
            ASSERT_TRUE(qAlpha(after[i]) == 0 || after[i] == other[i]) << mode;
        }
    };
    for (const auto& [aspect, count] : kModeCounts)
        for (int mode = 0; mode < count; ++mode) check({80, 70}, aspect, mode);
    check({4400, 560}, &O::step, 1);  // it softens over hundreds of pixels
}

TEST(Imitation, EmptyListsAndBlackPicturesDoNoHarm) {
    // Four colours with one pixel each: too few for a level to be listed, so this reference has
    // empty lists.
    const QImage varied =
        PictureOf({qRgb(9, 1, 1), qRgb(20, 90, 20), qRgb(99, 99, 200), qRgb(250, 250, 0)}, 2);
    const QImage photo = FlatWith(qRgb(200, 90, 40), Grey(3)), black = Flat(Grey(0)), dot = GraysOf({7});
    for (const auto& [aspect, count] : kModeCounts)
        for (int mode = 0; mode < count; ++mode) {
            // The light modes and hue mode 1 work without the lists and may change the photo. The
            // rest have to return it unchanged.
            const bool needsLists = aspect != &O::light && !(aspect == &O::hue && mode == 1);
            EXPECT_TRUE(!needsLists || Imitated(photo, varied, aspect, mode) == photo) << mode;
            // These runs check that odd inputs, down to a single pixel, get through and keep their
            // size. The remainder keeps the tendency within 0 to 3 although modes go up to 4.
            for (const QImage& target : {varied, black, dot, photo})
                for (const QImage& reference : {varied, black, photo})
                    EXPECT_EQ(Imitated(target, reference, aspect, mode, mode % 4).size(), target.size());
        }
}

TEST(ReferenceReader, FollowsTheFile) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(QStringLiteral("a.bmp"));
    ReferenceReader reader;
    EXPECT_FALSE(reader.Read({}));
    // The file is written properly, yet a picture one pixel wide is refused as a reference.
    ASSERT_TRUE(NewPicture(1, 100, Grey(9)).save(path));
    EXPECT_FALSE(reader.Read(path));

    ASSERT_TRUE(NewPicture(2, 2, Grey(9)).save(path));
    const auto first = reader.Read(path);
    ASSERT_TRUE(first);
    // An unchanged file gives the same reference as before.
    EXPECT_EQ(*reader.Read(path), *first);

    // Overwriting the same path must be noticed: a reader that went by the name alone would still
    // report 9.
    ASSERT_TRUE(Flat(Grey(77)).save(path));
    EXPECT_EQ((*reader.Read(path))->stats.greys.highest, 77);
    QFile::remove(path);
    // Once the file is gone, the reference read earlier must not be handed out in its place.
    EXPECT_FALSE(reader.Read(path));
}

/*
 * Runs small pictures through the colour adjustments and compares the pixels that come out. Many
 * tests are tables of cases: Check builds a picture from a case's colours, hands it to the case's
 * change and reads it back, while Tone, Channels and Shadows turn a set of options into such a
 * change. The smoothness tests walk along a whole ramp or colour circle instead, since an edge
 * shows only between neighbours. Pixels with alpha 0 appear in many cases, because they must not
 * sway what is measured from the visible ones.
 */
#include "core/adjust/tone.h"

#include <gtest/gtest.h>

#include <QColor>

#include <functional>

#include "core/adjust/hue_match.h"
#include "core/adjust/luminance.h"
#include "core/adjust/recolor.h"
#include "core/adjust/shadow_highlight.h"
#include "core/color/color_triple.h"
#include "core/color/hsl.h"
#include "core/picture/pixel_pass.h"
#include "core/pictures.h"

namespace {

using Colors = std::vector<QRgb>;
using Change = std::function<void(QImage&)>;

// The name is printed when the case fails, as the colours alone would not tell which one it was.
struct Case {
    const char* name;
    Change change;
    Colors from;
    Colors to;
};

// EXPECT lets the later cases run after one has failed.
void Check(const std::vector<Case>& cases) {
    for (const Case& c : cases) {
        QImage picture = PictureOf(c.from);
        c.change(picture);
        EXPECT_EQ(PixelsOf(picture), c.to) << c.name;
    }
}

QRgb Gray(int g, int alpha = 255) {
    return qRgba(g, g, g, alpha);
}

// The returned function holds its own copy of the options, so it does not depend on how long the
// caller's object lives.
Change Tone(const ToneOptions& options) {
    return [=](QImage& picture) { ApplyToneAdjustments(picture, options); };
}
Change Channels(const ChannelToneOptions& options) {
    return [=](QImage& picture) { AdjustChannels(picture, options); };
}
Change Shadows(const ShadowHighlightOptions& options) {
    return [=](QImage& picture) { ShadowHighlight(picture, options); };
}

// Colours of all kinds, with and without alpha.
Colors Mixture() {
    Colors pixels;
    // The unsigned product wraps at 32 bits, and as the factor is odd, the 4096 pixels all differ.
    for (int i = 0; i < 4096; ++i) pixels.push_back(QRgb(i) * 2654435761u);
    return pixels;
}

// A picture whose width fills no whole register, with every value of every channel.
TEST(ApplyTables, GivesEachChannelItsOwnTableAndKeepsAlpha) {
    // Three unlike tables bring a mix-up of channels to light: 10 becomes 70 in red, 245 in green
    // and 8 in blue.
    ChannelTables tables;
    tables.red = TableOf([](int i) { return i * 7 % 256; });
    tables.green = TableOf([](int i) { return 255 - i; });
    tables.blue = TableOf([](int i) { return i / 2 + 3; });
    QImage before = NewPicture(37, 40);
    // The 1480 pixels go round the 256 values more than five times. The factors 3 and 5 are odd,
    // so green and blue meet each value as well. At least every fourth pixel is hidden.
    for (int i = 0; i < 37 * 40; ++i)
        before.setPixel(i % 37, i / 37, qRgba(i % 256, i * 3 % 256, i * 5 % 256, i % 4 == 0 ? 0 : i % 251));
    for (const Pixels which : {Pixels::All, Pixels::Visible}) {
        QImage after = before;
        ApplyTables(after, tables, which);
        // One count for the whole picture, so that a wrong table gives one failure per mode
        // instead of hundreds.
        int wrong = 0;
        for (int y = 0; y < 40; ++y)
            for (int x = 0; x < 37; ++x) {
                const QRgb c = before.pixel(x, y);
                const QRgb changed =
                    qRgba(tables.red[qRed(c)], tables.green[qGreen(c)], tables.blue[qBlue(c)], qAlpha(c));
                // Under Pixels::Visible a pixel with alpha 0 has to keep its colour as well as its
                // alpha.
                wrong += after.pixel(x, y) != (which == Pixels::All || qAlpha(c) != 0 ? changed : c);
            }
        EXPECT_EQ(wrong, 0);
    }
}

}  // namespace

TEST(Recolor, ChangesColorsAndKeepsAlpha) {
    const QRgb clear = qRgba(10, 20, 30, 0), half = qRgba(200, 100, 50, 77);
    // The threshold itself turns black: 128 goes to 0 and 129 to 255. Posterize 4 has steps of 255
    // / 4 = 63, so 200 drops to 3 × 63 = 189 and 62 to 0; with 255 levels the step is 1 and
    // nothing moves. Desaturate also rewrites the pixel with alpha 0, which inverting and tinting
    // leave alone.
    Check({
        {"desaturate", Desaturate, {clear, half, Gray(255)}, {Gray(18, 0), Gray(124, 77), Gray(255)}},
        {"invert", Invert, {clear, half}, {clear, qRgba(55, 155, 205, 77)}},
        {"threshold",
         [](QImage& p) { Threshold(p, 128); },
         {clear, Gray(128, 3), Gray(129, 4)},
         {clear, Gray(0, 3), Gray(255, 4)}},
        {"posterize 4",
         [](QImage& p) { Posterize(p, 4); },
         {Gray(200), Gray(255), Gray(62, 9)},
         {Gray(189), Gray(252), Gray(0, 9)}},
        {"posterize 255", [](QImage& p) { Posterize(p, 255); }, {half}, {half}},
        {"posterize 0 as 1",
         [](QImage& p) { Posterize(p, 0); },
         {Gray(254), Gray(255)},
         {Gray(0), Gray(255)}},
        {"duotone",
         [](QImage& p) { Colorize(p, qRgb(255, 0, 0)); },
         {Gray(128, 5), Gray(0), Gray(255)},
         {qRgba(160, 96, 96, 5), Gray(0), Gray(255)}},
        {"tint 0", [](QImage& p) { TintImage(p, 0x112233, 0); }, {clear, half}, {clear, half}},
        {"tint 255",
         [](QImage& p) { TintImage(p, 0x112233, 255); },
         {clear, half},
         {clear, qRgba(0x11, 0x22, 0x33, 77)}},
    });
}

TEST(Hsl, GoesThereAndBack) {
    const HslColor magenta = RgbToHsl(qRgb(255, 0, 255));
    EXPECT_DOUBLE_EQ(magenta.hue, 5 / 6.0);
    EXPECT_DOUBLE_EQ(magenta.lightness, 0.5);
    EXPECT_DOUBLE_EQ(magenta.saturation, 1);
    // Fractions are cut off on the way back, so a round trip may lose 1, as 100 does here.
    EXPECT_EQ(HslToRgb(RgbToHsl(qRgb(200, 100, 50))), qRgb(200, 99, 49));
    EXPECT_EQ(HslToRgb({0.3, 0.5, 0}), Gray(127));
    // The third figure is the saturation; 2 gives no more than the full colour.
    EXPECT_EQ(HslToRgb({0, 0.5, 2}), qRgb(255, 0, 0));
}

TEST(Tone, AdjustsBrightnessContrastHueSaturationAndSharpness) {
    // clear has alpha 0 and must come through brightness, contrast, hue and saturation with its
    // colour unchanged.
    const QRgb red = qRgb(255, 0, 0), clear = qRgba(9, 80, 200, 0);
    // Brightness is a percentage: 200 × 1.5 = 300 is held to 255. Contrast stretches about 128, so
    // 100 becomes 128 - 28 × 1.5 = 86, and at 0 red falls onto grey 128. Sharpening moves a pixel
    // away from its right neighbour, here by their whole difference: 120 next to 90 becomes 150. A
    // margin of 2 leaves the last two columns alone; with 0 the last one still stays, having no
    // right neighbour.
    Check({
        {"at rest", Tone({}), Mixture(), Mixture()},
        {"brightness",
         Tone({.brightness = 150}),
         {Gray(10), Gray(100), Gray(200), clear},
         {Gray(15), Gray(150), Gray(255), clear}},
        {"contrast",
         Tone({.contrast = 150}),
         {Gray(0), Gray(100), Gray(200), clear},
         {Gray(0), Gray(86), Gray(236), clear}},
        {"no contrast", Tone({.contrast = 0}), {red}, {Gray(128)}},
        {"hue +90", Tone({.hue = 90}), {red, clear}, {qRgb(127, 255, 0), clear}},
        {"hue -90", Tone({.hue = -90}), {red}, {qRgb(127, 0, 255)}},
        {"hue 180", Tone({.hue = 180}), {red, Gray(70)}, {qRgb(0, 255, 255), Gray(70)}},
        {"no saturation", Tone({.saturation = 0}), {red, clear}, {Gray(127), clear}},
        {"sharpen",
         Tone({.sharpen = 5, .sharpenMargin = 2}),
         {Gray(100), Gray(120), Gray(90), Gray(0)},
         {Gray(80), Gray(150), Gray(90), Gray(0)}},
        {"sharpen to the last column",
         Tone({.sharpen = 5, .sharpenMargin = 0}),
         {Gray(100), Gray(90)},
         {Gray(110), Gray(90)}},
    });
}

TEST(Tone, ChannelsAreAdjustedApart) {
    const QRgb red = qRgb(255, 0, 0);
    // Each channel is picked from the colour adjusted as a whole. Red turned by 120 degrees is
    // green: taking only its red gives black, taking only its green and keeping the old red gives
    // yellow. Without saturation red is grey 127, which is what blue receives.
    Check({
        {"at rest", Channels({}), Mixture(), Mixture()},
        {"red brightness",
         Channels({.red = {.brightness = 150}}),
         {qRgba(100, 90, 80, 7)},
         {qRgba(150, 90, 80, 7)}},
        {"red hue", Channels({.red = {.hue = 120}}), {red}, {qRgb(0, 0, 0)}},
        {"green hue", Channels({.green = {.hue = 120}}), {red}, {qRgb(255, 255, 0)}},
        {"blue saturation", Channels({.blue = {.saturation = 0}}), {red}, {qRgb(255, 0, 127)}},
    });
}

TEST(ShadowHighlight, LiftsAndPresses) {
    const QRgb middle = qRgb(155, 100, 155), clear = qRgba(155, 100, 155, 0);
    // The lift multiplies the three channels by one factor, here 1.55, so that 155 becomes 240 and
    // 100 becomes 155 and the hue is kept. Black stays black under it.
    Check({
        {"at rest", Shadows({}), Mixture(), Mixture()},
        {"lift",
         Shadows({.shadowAmount = 100}),
         {middle, clear, Gray(0)},
         {qRgb(240, 155, 240), clear, Gray(0)}},
        // White moves its black point to 158 × (1 - 0.4) = 94, and a pixel at the threshold stays.
        {"press",
         Shadows({.highlightAmount = 100, .highlightThreshold = 40}),
         {Gray(255), Gray(102), Gray(204)},
         {Gray(255), Gray(102), Gray(181)}},
        {"press the other way",
         Shadows({.highlightAmount = -50, .highlightThreshold = -20}),
         {Gray(0), Gray(51), Gray(255)},
         {Gray(0), Gray(51), Gray(255)}},
        {"brightness", Shadows({.brightness = 150}), {Gray(100), Gray(200)}, {Gray(150), Gray(255)}},
        {"a little darker", Shadows({.brightness = 99}), {Gray(128), Gray(255)}, {Gray(126), Gray(251)}},
        {"no brightness", Shadows({.brightness = 0}), {Gray(100)}, {Gray(0)}},
        {"contrast", Shadows({.contrast = 150}), {Gray(100)}, {Gray(86)}},
    });
}

TEST(ShadowHighlight, DrawsNoContourAtTheThresholds) {
    for (const double clip : {0.03, 0.2}) {
        QImage ramp = GrayRamp();
        ShadowHighlight(ramp, {50, 50, 50, 50, 100, 100, clip, clip});
        const std::vector<int> greys = GreensOf(ramp);
        // A jump at a threshold would be seen as a line in a smooth area, so the next grey may lie
        // at most 1 below or 3 above the one before.
        for (int i = 1; i < 256; ++i) ASSERT_NEAR(greys[i] - greys[i - 1], 1, 2) << i;
    }
}

TEST(Luminance, KeepsColorsAndMeasuresWhatIsSeen) {
    // hidden is nearly white. If it were measured, the 100 of the cut-out could not rise to 255.
    const QRgb hidden = qRgba(255, 255, 250, 0), orange = qRgb(200, 100, 50);
    for (const Change change : {AutoContrast, StretchLuminance, Equalize})
        Check({
            {"page", change, {Gray(0), Gray(255), Gray(255)}, {Gray(0), Gray(255), Gray(255)}},
            {"cut-out", change, {hidden, Gray(0), Gray(100, 9)}, {hidden, Gray(0), Gray(255, 9)}},
            {"empty", change, {hidden, 0}, {hidden, 0}},
        });
    Colors spread = Mixture();
    // With black and white added, the mixture fills the whole range beforehand and leaves nothing
    // to stretch.
    spread.insert(spread.end(), {Gray(0), Gray(255)});
    // In the colour case 200 goes to 255, so 124 goes to 124 × 255 / 200 = 158. The gain of 34 is
    // added to each channel, not multiplied in.
    Check({
        {"nothing to stretch", StretchLuminance, spread, spread},
        {"nothing to equalize", Equalize, PixelsOf(GrayRamp()), PixelsOf(GrayRamp())},
        // The luminance goes from 124 to 158.
        {"colour", StretchLuminance, {Gray(0), orange, Gray(200)}, {Gray(0), qRgb(234, 134, 84), Gray(255)}},
    });
}

TEST(Luminance, StretchesContrastAndKeepsAlpha) {
    // As many pixels of every grey: three greys are cut off at each end.
    QImage ramp = GrayRamp(100);
    // The value 0 has alpha 0 as well, which the contrast must not fill in.
    ramp.setPixel(0, 0, 0);
    ASSERT_TRUE(AutoContrast(ramp));
    const std::vector<int> greens = GreensOf(ramp);
    EXPECT_EQ(greens[2], 0);
    EXPECT_EQ(greens[128], 128);
    EXPECT_EQ(greens[253], 255);
    EXPECT_EQ(qAlpha(PixelsOf(ramp)[0]), 0);
    // Few pixels: nothing is cut off.
    QImage few = GraysOf({50, 125, 200});
    ASSERT_TRUE(AutoContrast(few));
    // 125 lies halfway: 75 × 255 / 150 = 127.5, cut to 127.
    EXPECT_EQ(GreensOf(few), (std::vector<int>{0, 127, 255}));
    QImage stretched = GraysOf({50, 125, 200});
    ASSERT_TRUE(StretchLuminance(stretched));
    EXPECT_EQ(GreensOf(stretched), (std::vector<int>{0, 127, 255}));
}

TEST(Luminance, EqualizesByFrequency) {
    // Each grey goes to the share of pixels up to it, with the two darkest left out of the count:
    // for 10 that is 2 / 6 × 255 = 85, for 11 it is 3 / 6 and for 21 it is 5 / 6.
    QImage picture = GraysOf({0, 0, 10, 10, 11, 21, 21, 201});
    ASSERT_TRUE(Equalize(picture));
    EXPECT_EQ(GreensOf(picture), (std::vector<int>{0, 0, 85, 85, 127, 212, 212, 255}));
}

TEST(Luminance, OneToneStays) {
    for (const auto& [change, gray] :
         {std::pair(&AutoContrast, 90), std::pair(&StretchLuminance, 90), std::pair(&Equalize, 0)}) {
        QImage flat = NewPicture(20, 20, Gray(gray));
        // False tells the caller that the picture was left as it is.
        EXPECT_FALSE(change(flat));
        EXPECT_EQ(flat, NewPicture(20, 20, Gray(gray)));
    }
}

TEST(Luminance, BrightnessIsHalved) {
    QImage at = GrayRamp(), rest = GrayRamp(), darker = GraysOf({0, 100, 200});
    AdjustBrightness(rest, 0);
    EXPECT_EQ(rest, at);
    AdjustBrightness(darker, -100);
    // At -100 the greys are halved and then fully stretched, so a stretch of the halved greys must
    // give the same.
    QImage half = GraysOf({0, 50, 100});
    StretchLuminance(half);
    EXPECT_EQ(darker, half);
    // The stretch sets in by degrees.
    for (const auto& [amount, greys] : {std::pair(1, std::vector{100, 125, 150}), {50, {63, 141, 221}}}) {
        // At 50 the brightness factor is 1.25 and the stretch counts half: 100 becomes 125, its
        // stretched value is 0, and the two average 62.5.
        QImage dull = GraysOf({100, 125, 150});
        AdjustBrightness(dull, amount);
        for (int i = 0; i < 3; ++i) EXPECT_NEAR(GreensOf(dull)[i], greys[i], 1) << amount;
    }
}

TEST(MatchHues, DrawsNoEdgeIntoASmoothRoundOfHues) {
    // The half degree keeps a hue off the border of its whole degree, so rounding the channels to
    // 8 bits does not tip it into the next one.
    const auto hue = [](int degrees) { return QColor::fromHsvF((degrees + 0.5f) / 360, 1, 1).rgb(); };
    // The shorter way round the circle: for 350 and 10 this is (340 + 540) % 360 - 180 = -20, so
    // 20. Adding 540 keeps the left side of % positive.
    const auto apart = [](QRgb a, QRgb b) {
        return std::abs((QColor(a).hue() - QColor(b).hue() + 540) % 360 - 180);
    };
    const struct {
        std::vector<int> commonest, reference;  // the more often, the earlier
        int first, second;                      // where the middles of the first two sectors go
    } cases[] = {{{10, 80}, {190, 20}, 210, 30},
                 {{59, 60}, {239, 0}, 210, 30},   // both at their border
                 {{10, 80}, {208, 20}, 208, 30},  // a middle falls together with the commonest hue
                 {{10, 80}, {195}, 215, 215}};
    for (const auto& c : cases) {
        Colors round, reference;
        // For the first 360 pixels the column is the hue. The extra ones that make a hue common
        // are appended, so they do not disturb the checks by position.
        for (int degrees = 0; degrees < 360; ++degrees) round.push_back(hue(degrees));
        // Nine copies of the first hue against eight of the second settle which is the fuller.
        for (size_t i = 0; i < c.commonest.size(); ++i) round.insert(round.end(), 9 - i, hue(c.commonest[i]));
        for (size_t i = 0; i < c.reference.size(); ++i)
            reference.insert(reference.end(), 9 - i, hue(c.reference[i]));
        QImage picture = PictureOf(round);
        MatchHues(picture, PictureOf(reference));
        // The distance from the start of the array is the number of the case.
        SCOPED_TRACE(&c - cases);
        for (int x = 0; x < 360; ++x)
            ASSERT_LE(apart(picture.pixel(x, 0), picture.pixel((x + 1) % 360, 0)), 7) << x;
        // 30 and 90 are the middles of the first two sectors of 60 degrees. In the first case 10
        // moves to 190, a shift of 180 that takes 30 to 210, and 80 moves to 20, a shift that
        // takes 90 to 30.
        EXPECT_LE(apart(picture.pixel(30, 0), hue(c.first)), 1);
        EXPECT_LE(apart(picture.pixel(90, 0), hue(c.second)), 1);
    }
}

TEST(MatchHues, MovesTheCommonestHuesOntoThoseOfTheReference) {
    const QRgb red = qRgb(255, 0, 0), green = qRgb(0, 255, 0), blue = qRgb(0, 0, 255);
    const QRgb hue10 = qRgb(255, 43, 0), hue20 = qRgb(255, 86, 0);
    const auto match = [](const Colors& reference) {
        return [=](QImage& picture) { MatchHues(picture, PictureOf(reference)); };
    };
    // One pixel in 101 is just under one percent of the picture.
    const auto speckled = [](QRgb speck, QRgb ground) {
        Colors colors(101, ground);
        colors[0] = speck;
        return colors;
    };
    const Colors kite = speckled(blue, red);
    // Only visible pixels with a hue count. On grey the speck is therefore all there is and finds
    // its partner, while on red it is too rare for a reference to offer it. Two hidden blues do
    // not outvote one visible green, and white is not taken for red, hue 0. Brightness stays with
    // the pixel: (0, 100, 0) turns into (0, 0, 100).
    Check({
        {"a speck is not offered", match(kite), {green, green, blue}, {red, red, red}},
        {"a speck of the picture itself", match(kite), kite, kite},
        {"a speck without a partner", match({green}), kite, speckled(blue, green)},
        {"a speck with a partner", match({green, green, red}), kite, speckled(red, green)},
        {"a speck on grey", match({red}), speckled(blue, Gray(90)), speckled(red, Gray(90))},
        {"hidden colours", match({green, blue & RGB_MASK, blue & RGB_MASK}), {red}, {green}},
        {"a white ground is not red", match({Gray(255), Gray(255), blue}), {green}, {blue}},
        {"a grey reference", match({Gray(90)}), {green}, {green}},
        {"a grey picture", match({blue}), {Gray(90)}, {Gray(90)}},
        {"the same picture",
         match({red, green, green, blue}),
         {red, green, green, blue},
         {red, green, green, blue}},
        {"fullest to fullest", match({green, green, red}), {blue, blue, green}, {green, green, red}},
        {"one hue",
         match({blue, blue, red}),
         {green, qRgba(0, 100, 0, 9), qRgba(0, 7, 0, 0), Gray(60)},
         {blue, qRgba(0, 0, 100, 9), qRgba(0, 7, 0, 0), Gray(60)}},
        // Hue 0 keeps its distance of 20 from the commonest hue, which moves to 10: it becomes 350.
        {"beyond red",
         match({hue10}),
         {hue20, hue20, red},
         {qRgb(255, 42, 0), qRgb(255, 42, 0), qRgb(255, 0, 42)}},
    });
}

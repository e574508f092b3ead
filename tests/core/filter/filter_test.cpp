/*
 * Pins down the exact output of the filter pages, mostly on tiny pictures whose expected levels
 * can be worked out by hand. A page function takes a picture and a struct of settings and returns
 * a picture, while the effects listed by AllEffects change a picture in place. The first tests
 * hold properties that all listed effects share, and the later ones fix single numbers page by
 * page. Ramp stores each pixel's place in its colour, so after a distortion the red and green of a
 * pixel tell where it came from.
 */
#include <gtest/gtest.h>

#include "core/base/control_curve.h"
#include "core/base/geometry.h"
#include "core/filter/all_effects.h"
#include "core/filter/color_mix.h"
#include "core/filter/displace/edge_filter.h"
#include "core/filter/pages.h"
#include "core/picture/box_mean.h"

using namespace Qt::Literals::StringLiterals;

namespace {

using Greys = std::vector<int>;
constexpr QRgb kBrown = qRgb(200, 100, 50), kWhite = 0xffffffff, kBlack = 0xff000000;

// The colour (x, y, 0), y from the bottom.
QImage Ramp() {
    // With 101 pixels a side the coordinates run from 0 to 100 and the middle is one pixel, (50,
    // 50), so a level can be read straight as a distance.
    QImage ramp = NewPicture(101, 101);
    for (int y = 0; y <= 100; ++y)
        for (int x = 0; x <= 100; ++x) ramp.setPixel(x, 100 - y, qRgb(x, y, 0));
    return ramp;
}

QImage Step(int bright) {
    return GraysOf({40, 40, 40, 40, bright, bright, bright, bright});
}

}  // namespace

TEST(Filters, EveryEffectBearsTheEndsOfItsRangesOnTheSmallestPictures) {
    for (const Sliders sliders : {Sliders::Least, Sliders::Start, Sliders::Most}) {
        for (const ListedEffect& effect : AllEffects(sliders)) {
            for (const QSize size : {QSize(1, 1), QSize(2, 3), QSize(64, 48), QSize(7, 150), QSize(150, 3)}) {
                SCOPED_TRACE(effect.name.toStdString() + ' ' + std::to_string(size.width()));
                const QImage scene = Scene(size.width(), size.height());
                // QImage shares its data on assignment, so picture still points at the pixels of
                // scene while again owns its own. An effect that writes without detaching would
                // alter scene, and the comparison with a fresh Scene below would show it.
                QImage picture = scene, again = scene.copy();
                effect.apply(picture);
                effect.apply(again);
                ASSERT_EQ(picture.size(), size);
                EXPECT_EQ(picture, again);
                EXPECT_EQ(scene, Scene(size.width(), size.height()));
                EXPECT_TRUE(std::ranges::all_of(PixelsOf(picture), [](QRgb c) { return qAlpha(c) == 255; }));
                // A change is demanded just from the starting values on the 64 by 48 picture. A
                // single pixel has no neighbours that an effect could draw on, and an end of a
                // range may mean no effect.
                if (sliders == Sliders::Start && size.width() == 64) {
                    EXPECT_NE(picture, scene);
                }
            }
        }
    }
}

TEST(Filters, PagesAtRestChangeNoByte) {
    const QImage scene = Scene(40, 30);
    EXPECT_EQ(Contour(scene, {}), scene);
    EXPECT_EQ(Light(scene, {}), scene);
    EXPECT_EQ(Colour(scene, {}), scene);
    EXPECT_EQ(Clarity(scene, {}), scene);
    EXPECT_EQ(Displace(scene, {}), scene);
}

TEST(Filters, WhatACutOutHidesNeverShows) {
    // Everything farther than 18 pixels from (30, 25) gets alpha 0. The two calls differ just in
    // the colour kept under that alpha.
    const auto cutOut = [](QRgb hidden) {
        QImage picture = Scene(60, 50);
        for (int y = 0; y < 50; ++y)
            for (int x = 0; x < 60; ++x)
                if (GetDistance(QPoint(x, y), QPoint(30, 25)) > 18) picture.setPixel(x, y, hidden);
        return picture;
    };
    for (const ListedEffect& effect : AllEffects(Sliders::Start)) {
        QImage onBlack = cutOut(0), onPink = cutOut(0x00ff80ff);
        effect.apply(onBlack);
        effect.apply(onPink);
        // Premultiplying turns any colour with alpha 0 into plain 0, so the comparison covers what
        // can be seen and ignores leftover colour under transparent pixels.
        constexpr auto kAsSeen = QImage::Format_ARGB32_Premultiplied;
        EXPECT_TRUE(onBlack.convertToFormat(kAsSeen) == onPink.convertToFormat(kAsSeen))
            << effect.name.toStdString();
    }
}

// An eraser's remains, or what other programs put under a soft edge.
TEST(Filters, MeansLeaveOutWhatIsTooFaintToBeSeen) {
    const QStringList means{u"模糊"_s,     u"风化"_s,         u"马赛克"_s,
                            u"碎片模糊"_s, u"色彩柔边平化"_s, u"保留轮廓的柔边平化颜色"_s,
                            u"柔滑"_s};
    const auto isSeen = [](int x, int y) { return GetDistance(QPoint(x, y), QPoint(30, 25)) <= 18; };
    for (const ListedEffect& effect : AllEffects(Sliders::Start)) {
        if (!means.contains(effect.name)) continue;
        // The alphas are 3, 7 and 5 out of 255: not quite transparent, so a mean that skips
        // nothing but alpha 0 would still mix these colours in.
        for (const QRgb remains : {0x03000000u, 0x0700ff00u, 0x05ff80ffu}) {
            QImage picture = Painted(60, 50, [&](int x, int y) { return isSeen(x, y) ? kBrown : remains; });
            effect.apply(picture);
            // Counts pixels of the disc that are no longer exactly brown. A mean of brown alone is
            // brown, so each stray means that some of the remains leaked in.
            int strays = 0;
            // A contour on the remains themselves reaches two pixels to the left.
            for (int y = 0; y < 50; ++y)
                for (int x = 0; x < 58; ++x)
                    strays += isSeen(x, y) && isSeen(x + 2, y) && picture.pixel(x, y) != kBrown;
            EXPECT_EQ(strays, 0) << effect.name.toStdString() << std::hex << remains;
            // The corner lies about 39 pixels from the middle of the disc, so the remains there
            // must come through unchanged, alpha included.
            EXPECT_EQ(picture.pixel(0, 0), remains) << effect.name.toStdString();
        }
    }
}

TEST(Filters, WavesBringNothingInFromTheOppositeSide) {
    const ClarityGroup ripple{RowOf(ClarityModes(), u"波纹"), 150, 100, 100};
    for (const QImage& waves : {Clarity(Ramp(), {ripple, ripple}),
                                Contour(Ramp(), {.combine = RowOf(ContourCombinations(), u"交汇为直纹")})})
        for (int y = 0; y <= 100; ++y)
            for (int x = 0; x <= 100; ++x) {
                // A wave may fetch pixels from the right or from above, never from the left or
                // below. At x = 100 just red 100 passes; a source that wrapped round to the left
                // edge would bring a red near 0.
                ASSERT_GE(qRed(waves.pixel(x, 100 - y)), x);
                ASSERT_GE(qGreen(waves.pixel(x, 100 - y)), y);
            }
}

TEST(Filters, TheTwoMixes) {
    // All 256 weights are tried with 52 levels from 0 to 255. As level grows, red rises in the
    // first colour and green in the second, so both functions must agree whether a channel goes up
    // or down.
    for (int weight = 0; weight < 256; ++weight)
        for (int level = 0; level < 256; level += 5)
            ASSERT_EQ(MixColors(qRgba(level, 255, 7, 9), qRgb(255, level, 200), weight),
                      MixColorsByPart(qRgba(level, 255, 7, 9), qRgb(255, level, 200), weight));
    // These values are what comes out when each product is divided by 256 and cut off before the
    // sum. White on white at 100 gives 255 * 156 / 256 = 155 and 255 * 100 / 256 = 99, together
    // 254, so a level is lost even between equal colours.
    EXPECT_EQ(BlendColorAlpha(kWhite, qRgb(0, 0, 1), 128), Grey(127));
    EXPECT_EQ(BlendColorAlpha(kBlack, qRgb(0, 0, 255), 100), qRgb(0, 0, 99));
    EXPECT_EQ(BlendColorAlpha(kWhite, kWhite, 100), Grey(254));
}

TEST(ContourFilter, ALineStaysALine) {
    const int line = RowOf(ContourLines(), u"轮廓线");
    // The line is one pixel wide and lies on the bright side of the edge; the column after it is
    // untouched. In mode 3 below, 189 is 220 * 220 / 255 rounded down.
    EXPECT_EQ(GreensOf(Contour(Step(180), {.line = line})), Greys({40, 40, 40, 40, 148, 180, 180, 180}));
    EXPECT_EQ(GreensOf(Contour(Step(220), {.mode = 3, .line = line})),
              Greys({40, 40, 40, 40, 189, 220, 220, 220}));
    EXPECT_EQ(Contour(Step(220), {.mode = 0, .line = line}), Step(220));
}

TEST(ContourFilter, AChannelFindsItsOwnContours) {
    const std::pair<const char16_t*, QRgb> channels[] = {
        {u"R", qRgb(220, 90, 90)},  {u"G", qRgb(90, 220, 90)},  {u"B", qRgb(90, 90, 220)},
        {u"C", qRgb(30, 200, 220)}, {u"M", qRgb(220, 60, 200)}, {u"Y", qRgb(220, 210, 30)}};
    for (int chosen = 0; chosen < 6; ++chosen) {
        // Channels are compared within their own three, so chosen 4 runs through 3 to 5. The
        // colours for C, M and Y are each strong in two of R, G and B, and would not tell those
        // channels apart.
        for (int shown = chosen / 3 * 3; shown < chosen / 3 * 3 + 3; ++shown) {
            const QImage picture = PictureOf({kBlack, channels[shown].second});
            const ContourFilter filter{
                .channel = RowOf(ContourChannels(), channels[chosen].first), .mode = 3, .line = 8};
            EXPECT_EQ(Contour(picture, filter) != picture, chosen == shown) << chosen << ' ' << shown;
        }
    }
}

TEST(ContourFilter, Fisheye) {
    const auto seen = [](int strength, int high) {
        // The pixel lies 25 to the right of the middle, at half height, so its red is the source
        // column. Strength 200 shows column 67, nearer the middle, which magnifies; 0 shows 85,
        // which shrinks; 100 is neutral. With HighRange 0 the shift of 8 columns halves to 4.
        return Contour(Ramp(), {.distort = 1, .HighRange = high, .DistortStrength = strength}).pixel(75, 50);
    };
    EXPECT_EQ(seen(200, 100), qRgb(67, 50, 0));
    EXPECT_EQ(seen(0, 100), qRgb(85, 50, 0));
    EXPECT_EQ(seen(100, 100), qRgb(75, 50, 0));
    EXPECT_EQ(seen(200, 0), qRgb(71, 50, 0));
}

// 小水珠 puts everything on one processor, and draws nothing where all is dark.
TEST(ContourFilter, BandsOfRowsDrawWhatOneProcessorDraws) {
    QImage dark = Scene(60, 300);
    ChangePixels(dark, [](QRgb c) { return qRgb(qRed(c) / 2, qGreen(c) / 8, qBlue(c) / 8); });
    // The run with enhance = 1 serves as the reference. The two agree only if no band depends on
    // rows that another band has already changed, and the check against dark keeps two empty
    // drawings from passing as equal.
    for (int line = 1; line < std::ssize(ContourLines()); ++line) {
        const QImage banded = Contour(dark, {.mode = 3, .line = line, .Amplitude = 20});
        EXPECT_NE(banded, dark);
        EXPECT_EQ(banded, Contour(dark, {.mode = 3, .line = line, .enhance = 1, .Amplitude = 20})) << line;
    }
}

TEST(ContourFilter, WavesLeaveTheirMargins) {
    const QImage scene = Scene(64, 48);
    for (const auto& [filter, margin] : {std::pair{ContourFilter{.combine = 4}, 6}, {{.enhance = 3}, 2}}) {
        const QImage waves = Contour(scene, filter);
        // The strips at the top and the right are checked, the sides from which waves fetch their
        // pixels. A pixel there has no source inside the picture and keeps its own colour.
        for (const QRect rect : {QRect(0, 0, 64, margin), QRect(64 - margin, 0, margin, 48)})
            EXPECT_EQ(waves.copy(rect), scene.copy(rect));
    }
}

TEST(LightFilter, SinglePixels) {
    // Saturation 200 on brown keeps the greatest channel at 200, takes the least to 0 and keeps
    // the hue: green stood a third of the way up from 50 to 200, so it becomes 66. Contrast 200
    // doubles the distance from 128, so 100 becomes 128 - 56 = 72. Highlights leave grey 128
    // alone, and shadows leave 200.
    const std::tuple<LightFilter, QRgb, QRgb> cases[] = {
        {{.HighlightValue = 0}, kWhite, Grey(2)},       {{.HighlightValue = 0}, Grey(128), Grey(128)},
        {{.HighlightValue = 50}, Grey(200), Grey(143)}, {{.HighlightValue = 150}, Grey(200), Grey(230)},
        {{.ShadowValue = 200}, Grey(64), Grey(95)},     {{.ShadowValue = 200}, Grey(200), Grey(200)},
        {{.SaturationValue = 0}, kBrown, Grey(200)},    {{.SaturationValue = 200}, kBrown, qRgb(200, 66, 0)},
        {{.ContrastValue = 200}, Grey(100), Grey(72)}};
    for (const auto& [filter, from, to] : cases) EXPECT_EQ(Light(PictureOf({from}), filter).pixel(0, 0), to);
}

TEST(LightFilter, GammaLeavesGreysGrey) {
    LightFilter filter;
    filter.GammaValue = 150;
    const QImage greys = Light(GraysOf({40, 128, 255}), filter);
    EXPECT_TRUE(greys.allGray());
}

TEST(ColourFilter, SinglePixels) {
    const ColourFilter focus{.effect = RowOf(ColourEffects(), u"焦点区域颜色合并"), .SwatchColour = kBlack};
    // The black swatch covers 127 fully and fades out 30 levels to either side. At 112 and 142, 15
    // levels off, half the level is left, rounded down to 55 and 70; 97 and 157 are out of reach.
    EXPECT_EQ(GreensOf(Colour(GraysOf({97, 100, 112, 127, 142, 157}), focus)),
              Greys({97, 89, 55, 0, 70, 157}));
    const ColourFilter shrink{.StageList = {RowOf(ColourStages(), u"亮度收缩")}, .StageAmount = 100};
    // The results equal 127 - level taken modulo 256: 200 gives -73, which is stored as 183.
    // Clamping at 0 would break this.
    EXPECT_EQ(GreensOf(Colour(GraysOf({0, 127, 200, 255}), shrink)), Greys({127, 0, 183, 128}));
    const ColourFilter shift{.StageList = {RowOf(ColourStages(), u"色彩位移")}, .StageAmount = 0};
    // Both colours turn about ten degrees up the hue circle, since 42 / 255 is a sixth of the
    // sixty degrees between neighbouring pure hues.
    EXPECT_EQ(Colour(PictureOf({qRgb(0, 0, 255), qRgb(255, 0, 0)}), shift),
              PictureOf({qRgb(42, 0, 255), qRgb(255, 42, 0)}));
    const ColourFilter merge{
        .effect = RowOf(ColourEffects(), u"颜色合并"), .EffectStrength = 0, .SwatchColour = kBrown};
    EXPECT_EQ(Colour(PictureOf({kBlack, Grey(100)}), merge), PictureOf({kBlack, qRgb(255, 0, 0)}));
}

TEST(ColourFilter, WeightsWithFractions) {
    const QImage greys = GraysOf({20, 50, 112, 127, 157, 200});
    EXPECT_EQ(GreensOf(Colour(greys, {.effect = RowOf(ColourEffects(), u"颜色合并")})),
              Greys({0, 50, 181, 204, 239, 255}));
    EXPECT_EQ(GreensOf(Colour(greys, {.StageList = {RowOf(ColourStages(), u"阶段渐强")}})),
              Greys({20, 50, 119, 158, 157, 200}));
    EXPECT_EQ(GreensOf(Colour(greys, {.StageList = {RowOf(ColourStages(), u"阶段渐淡")}})),
              Greys({20, 50, 99, 127, 157, 200}));
}

TEST(ColourFilter, CurvesStayWithinTheLevels) {
    // The other curves in these tests end at 300; this one climbs to 303. White must stop at 255
    // instead of wrapping round to a dark level.
    const FilterCurve toTheEdge = ControlCurve({{4, 4}, {290, 100}, {303, 300}}).Trace();
    const QImage seen = Colour(GraysOf({255, 128}), {.ValueCurve = toTheEdge});
    EXPECT_EQ(seen.pixel(0, 0), kWhite);
    EXPECT_GT(qGreen(seen.pixel(1, 0)), 170);
    // 255 * 0.99 is 252.45 and 101 * 0.99 is 99.99, both cut off. 100 * 0.99 is 99 exactly, and a
    // small error in the fraction must not drop it to 98.
    EXPECT_EQ(GreensOf(Colour(GraysOf({255, 101, 100}), {.ValueFullness = 99})), Greys({252, 99, 99}));
}

TEST(ClarityFilter, SharpeningIsWeighedByTheOpacities) {
    const QImage row = GraysOf({100, 100, 100, 110, 110, 110, 110});
    // The step is 10 and the two pixels before it fall by 20. With the contour group at its
    // defaults, as in the next check, they fall by half as much.
    EXPECT_EQ(GreensOf(Clarity(row, {.horizontal = {kClaritySharpen, 120}, .contour = {0, 100}})),
              Greys({100, 80, 80, 110, 110, 110, 110}));
    EXPECT_EQ(GreensOf(Clarity(row, {.horizontal = {kClaritySharpen, 120}})),
              Greys({100, 90, 90, 110, 110, 110, 110}));
}

TEST(ClarityFilter, TonePass) {
    EXPECT_EQ(Clarity(PictureOf({kBrown}), {.surface = {3, 100}}).pixel(0, 0), qRgb(200, 50, 50));
    EXPECT_EQ(Clarity(PictureOf({kBrown}), {.surface = {4, 100}}).pixel(0, 0), qRgb(200, 50, 100));
    EXPECT_EQ(GreensOf(Clarity(Step(180), {.contour = {1, 50}, .surface = {0, 100}})),
              Greys({40, 40, 40, 40, 195, 180, 180, 180}));
}

TEST(ClarityFilter, BlurringMovesNothing) {
    for (const int degree : {130, 150, 200})
        for (const bool down : {false, true}) {
            ClarityFilter filter;
            (down ? filter.vertical : filter.horizontal) = {kClarityBlur, degree};
            QImage blurred = Painted(41, 41, [](int x, int y) { return Grey(x == 20 && y == 20 ? 250 : 0); });
            blurred = Clarity(blurred, filter);
            double sum = 0, moment = 0;
            for (int i = 0; i < 41; ++i) {
                const int level = qRed(down ? blurred.pixel(20, i) : blurred.pixel(i, 20));
                sum += level;
                moment += level * (i - 20);
            }
            // The centre of mass must stay at the dot. Half a pixel is allowed because a mean over
            // an even number of pixels cannot be centred. If the dot vanished, 0 / 0 would fail
            // the check as well.
            EXPECT_NEAR(moment / sum, 0, 0.51) << degree << down;
        }
}

TEST(ClarityFilter, WeatheringIsTheMeanOfALine) {
    const QImage row = GraysOf({0, 30, 90, 210});
    // Degree 102 averages a pixel with the two to its right, and 98 with the two to its left. The
    // edge pixel repeats beyond the border: (90 + 210 + 210) / 3 = 170.
    EXPECT_EQ(GreensOf(Clarity(row, {.horizontal = {kClarityWeathering, 102}})), Greys({40, 110, 170, 210}));
    EXPECT_EQ(GreensOf(Clarity(row, {.horizontal = {kClarityWeathering, 98}})), Greys({0, 10, 40, 110}));
    // Upwards, and by the degree of the group that has no mode.
    EXPECT_EQ(GreensOf(Clarity(GraysOf({0, 30, 90}, 3), {{kClarityWeathering}, {0, 101}})),
              Greys({0, 15, 60}));
}

TEST(DisplaceFilter, Relief) {
    const DisplaceFilter relief{{DisplaceFilter::kRelief}};
    // The pixel at the bottom left is brighter than those above and to the right of it and is
    // lifted from 100 to 139. In the next check it is darker than both and sinks from 60 to 36.
    EXPECT_EQ(Displace(GraysOf({60, 60, 100, 60}, 2), relief).pixel(0, 1), Grey(139));
    EXPECT_EQ(Displace(GraysOf({100, 100, 60, 100}, 2), relief).pixel(0, 1), Grey(36));
    // The merge takes its slopes from a mask of any size.
    const DisplaceFilter merge{.EffectList = {DisplaceFilter::kMerge}, .MaskImage = GraysOf({100, 60})};
    // The picture is even, so the lift can come from the mask alone. Its two pixels are spread
    // over four columns, and the brighter one raises the first two.
    EXPECT_EQ(GreensOf(Displace(GraysOf({100, 100, 100, 100}), merge)), Greys({139, 139, 100, 100}));
}

TEST(DisplaceFilter, TheFlameRunsAlone) {
    const QRgb yellow = qRgb(255, 255, 0);
    const DisplaceFilter flame{.EffectList = {DisplaceFilter::kRelief, DisplaceFilter::kFlame},
                               .FlameOpacity = 100};
    // The samples fit colours that recur every 60 levels: 0, 60 and 240 are yellow, 30 and 90 are
    // black, and 45 lies between the two.
    for (const auto& [grey, color] : {std::pair{0, yellow},
                                      {60, yellow},
                                      {240, yellow},
                                      {30, kBlack},
                                      {90, kBlack},
                                      {45, qRgb(128, 1, 0)}})
        EXPECT_EQ(Displace(NewPicture(9, 9, Grey(grey)), flame).pixel(4, 4), color) << grey;
    EXPECT_EQ(Displace(Scene(30, 30), flame),
              Displace(Scene(30, 30), {.EffectList = {DisplaceFilter::kFlame}, .FlameOpacity = 100}));
}

TEST(DisplaceFilter, TheDensestCloudHasNoHole) {
    QImage edges = NewPicture(80, 80, kBlack);
    for (int y = 0; y < 80; y += 2)
        for (int x = 0; x < 80; x += 2) edges.setPixel(x, y, kWhite);
    EXPECT_EQ(Displace(edges, {{DisplaceFilter::kBlueSky}}).pixel(40, 40), Grey(210));
}

TEST(DisplaceFilter, AFaintSkyLeavesThePictureInEveryMode) {
    for (const int mode : {0, 3, 9}) {
        const DisplaceFilter sky{.EffectList = {DisplaceFilter::kBlueSky}, .mode = mode, .SkyOpacity = 10};
        // Read as a percentage, opacity 10 can take at most 25.5 of the 255 red, which leaves 229.
        // The limit of 225 therefore holds in each mode only if the opacity is applied to the
        // mode's result.
        EXPECT_GT(qRed(Displace(NewPicture(20, 20, qRgb(255, 0, 0)), sky).pixel(9, 9)), 225) << mode;
    }
}

TEST(DisplaceFilter, TheWarpBendsTheMaskRoundTheMiddleOnce) {
    // The bottom row comes to the middle; the columns go round from the right, counter-clockwise.
    const QImage warped = Displace(Ramp(), {{DisplaceFilter::kWarp}});
    // Each place lies 25 pixels from the middle, half the radius, so the source height is 50. A
    // quarter turn from the right to the top passes a quarter of the columns, which gives column
    // 25.
    for (const auto& [place, column] : {std::pair{QPoint(50, 25), 25}, {{25, 50}, 50}, {{50, 75}, 75}}) {
        EXPECT_NEAR(qRed(warped.pixelColor(place).rgb()), column, 4);
        EXPECT_NEAR(qGreen(warped.pixelColor(place).rgb()), 50, 5);
    }
    EXPECT_EQ(warped.pixel(0, 0), Ramp().pixel(0, 0));
    for (const QSize size : {QSize(1, 1), QSize(300, 200)})
        EXPECT_EQ(
            Displace(Ramp(), {{DisplaceFilter::kWarp}, 0, NewPicture(size.width(), size.height(), kBrown)})
                .pixel(40, 40),
            kBrown);
}

TEST(DisplaceFilter, TheWarpBendsWhatOtherEffectsDrew) {
    using enum DisplaceFilter::Effect;
    const QImage scene = Scene(150, 100);
    // The warp comes last even when it stands first in the list, so the order of EffectList does
    // not decide the order of drawing.
    for (const int effect : {kRelief, kMerge, kBlocks})
        EXPECT_TRUE(Displace(scene, {{kWarp, effect}}) == Displace(Displace(scene, {{effect}}), {{kWarp}}))
            << effect;
}

TEST(DisplaceFilter, TheWarpBendsAlphaWithItsColour) {
    QImage cutOut = Ramp();
    for (int y = 0; y <= 100; ++y)
        for (int x = 0; x < 30; ++x) cutOut.setPixel(x, y, 0);
    // The warped whole ramp serves as a map: its red names the source column. Alpha must be
    // exactly 0 or 255, which holds only while each pixel is taken from one place and not mixed
    // from neighbours.
    const QImage whole = Displace(Ramp(), {{DisplaceFilter::kWarp}}),
                 cut = Displace(cutOut, {{DisplaceFilter::kWarp}});
    int wrong = 0;
    for (int y = 0; y <= 100; ++y)
        for (int x = 0; x <= 100; ++x)  // the red tells the column that a pixel came from
            wrong += qAlpha(cut.pixel(x, y)) != (qRed(whole.pixel(x, y)) < 30 ? 0 : 255);
    EXPECT_EQ(wrong, 0);
}

TEST(DisplaceFilter, SmoothingIsOneDiscAfterTheOther) {
    const QImage scene = Scene(150, 40);
    QImage mean = scene, wanted = scene;
    BoxBlur(mean, 6, 6);
    BoxBlur(wanted, 20, 20);
    // Contours are sought on the lightly blurred copy, while the heavily blurred one is the ground
    // to be painted on. Just edge levels from 127 to 240 count.
    const CMaskBitmap edges =
        EdgeLevels(mean, 32, [](int edge, int, int) { return edge >= 127 && edge <= 240; });
    const Rows rows = RowsToFilter(wanted);
    const auto disc = [&, sharp = RowsToRead(scene)](QPoint edge) {
        for (int y = edge.y() - 10; y <= edge.y() + 10; ++y) {
            for (int x = edge.x() - 10; x <= edge.x() + 10; ++x) {
                // The weight of the sharp picture is 255 at the edge pixel, 127 at a distance of 5
                // and 0 at 10. In the corners of the square it turns negative and is skipped.
                const int t = (10 - GetDistance(QPoint(x, y), edge)) * 255 / 10;
                if (t > 0 && rows.Contains(x, y))
                    rows[y][x] = MapChannels(rows[y][x], sharp[y][x],
                                             [t](int b, int s) { return (s - b) * t / 255 + b; });
            }
        }
    };
    // Discs overlap, and each one mixes into what the earlier ones left, with rounding. The exact
    // comparison therefore needs this order: rows from the top, each from the left.
    for (int y = 0; y < rows.Height(); ++y)
        for (int x = 0; x < rows.Width(); ++x)
            if (edges.GetPixel(x, y)) disc({x, y});
    EXPECT_EQ(Displace(scene, {{DisplaceFilter::kSmooth}}), wanted);
}

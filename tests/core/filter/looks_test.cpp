// What the effects of the pages 亮源, 色彩, 清晰度 and 置换 look like.

#include "core/adjust/luminance.h"
#include "core/filter/pages.h"

namespace {

// The two colours of the bar differ in hue as well as brightness, red against blue, so a check can
// tell whether an effect kept the one and changed the other.
constexpr QRgb kDarkRed = qRgb(80, 40, 40), kLightBlue = qRgb(150, 150, 220), kGreen = qRgb(0, 200, 0);

// Light from column 32 to column 63.
QImage Bar() {
    // The bar's edges lie between columns 31 and 32 and between 63 and 64. The checks below read
    // 31 and 63, the last columns before a change.
    return Painted(96, 48, [](int x, int) { return x >= 32 && x < 64 ? kLightBlue : kDarkRed; });
}

// Greys of 60 and, from column 48 on, of 200; both with single faint specks.
QImage SpeckledHalves() {
    // A speck sits where both coordinates leave 4 when divided by 8, and differs by 20 from its
    // ground, against 140 between the halves. A filter can thus be asked to drop the one and keep
    // the other.
    return Painted(96, 48, [](int x, int y) {
        const int speck = x % 8 == 4 && y % 8 == 4 ? 20 : 0;
        return Grey(x < 48 ? 60 + speck : 200 - speck);
    });
}
bool HasLostItsSpecks(const QImage& halves) {
    // Both areas keep clear of the edge at column 48 and of the border, so a soft edge does not
    // count as a leftover speck.
    for (const QRect area : {QRect(8, 8, 24, 32), QRect(64, 8, 24, 32)})
        if (Spread(GreensOf(halves.copy(area))) > 3) return false;
    // Both points were specks, at 80 and 180. They must have taken on the level of their own half,
    // so a picture flattened to a single grey fails.
    return IsNear(LevelAt(halves, 20, 20), 60, 3) && IsNear(LevelAt(halves, 76, 20), 200, 3);
}

// Row 24 holds no speck, because 24 is a multiple of 8, so on SpeckledHalves this reads the bare
// edge. When from is 0, an index into the result is also the column.
std::vector<int> Across(const QImage& picture, int from, int to, int (*measure)(QRgb) = LevelOf) {
    return Along(picture, {from, 24}, {to, 24}, measure);
}

}  // namespace

TEST(LightFilter, GammaLightensOrDarkensTheMiddleTones) {
    EXPECT_GT(LevelAt(Light(GrayRamp(), {.GammaValue = 150}), 128, 0), 138);
    EXPECT_LT(LevelAt(Light(GrayRamp(), {.GammaValue = 50}), 128, 0), 125);
}

TEST(LightFilter, EachRangeIsTheCorrectionOfItsName) {
    // Red runs from 70 to 157, green from 80 to 99 and blue from 90 to 119. No channel reaches 0
    // or 255, which leaves the corrections room to work, and the square makes the levels uneven.
    const QImage dull =
        Painted(60, 20, [](int x, int y) { return qRgb(70 + x * x / 40, 80 + y, 90 + x / 2); });
    const auto asBy = [&](bool (*correct)(QImage&)) {
        QImage wanted = dull;
        correct(wanted);
        // wanted is captured by value because the check runs after asBy has returned; a reference
        // to the local picture would dangle.
        return [wanted](const QImage& p) { return p == wanted; };
    };
    ExpectEachAloneKeepsItsPromise(LabelsOf(LightRanges()),
                                   [](QImage& p, int row) { p = Light(p, {.range = row}); },
                                   {{u"正常化", "automatic contrast", dull, asBy(AutoContrast)},
                                    {u"直方图扩展", "the stretch", dull, asBy(StretchLuminance)},
                                    {u"直方图均化", "the equalisation", dull, asBy(Equalize)}});
}

TEST(ColourFilter, EachEffectDoesWhatItIsCalled) {
    const QImage bar = Bar();
    // Column 10 is in the dark ground and column 48 in the bar. Both must come out near 128
    // although they began far apart: a relief keeps slopes and drops the level of flat areas.
    const auto isGrey = [](const QImage& p) {
        return ChromaOf(p.pixel(10, 24)) == 0 && IsNear(LevelAt(p, 10, 24), 128, 1) &&
               IsNear(LevelAt(p, 48, 24), 128, 1);
    };
    const auto apply = [](QImage& p, int row) { p = Colour(p, {.effect = row, .SwatchColour = kGreen}); };
    ExpectEachAloneKeepsItsPromise(
        LabelsOf(ColourEffects()), apply,
        {
            {u"渐变渲染", "what is light fades from the top down in its own hue; what is dark stays even",
             bar,
             [](auto& p) {
                 // Column 48 runs down the middle of the bar and must go from above 220 to below
                 // 80 while blue still leads red by 30. Column 10, in the dark ground, must not
                 // vary at all.
                 return LevelAt(p, 48, 2) > 220 && IsNear(LevelAt(p, 48, 24), 150, 15) &&
                        LevelAt(p, 48, 45) < 80 && qBlue(p.pixel(48, 24)) > qRed(p.pixel(48, 24)) + 30 &&
                        Spread(Along(p, {10, 0}, {10, 47})) == 0;
             }},
            {u"堆砌形状", "sharp hues over a blurred brightness", bar,
             [](auto& p) {
                 // The two pixels touch across the bar's left edge. Their hues must stay apart,
                 // red against blue, while their brightness is within 20, which shows that the
                 // blur reached just the brightness.
                 const QRgb left = p.pixel(31, 24), right = p.pixel(32, 24);
                 return qRed(left) > qBlue(left) + 20 && qBlue(right) > qRed(right) + 20 &&
                        IsNear(LevelOf(left), LevelOf(right), 20) && Spread(Across(p, 5, 48)) > 80;
             }},
            {u"金属痕迹", "a gleam on the edge that faces right, and nothing else", bar,
             [&](auto& p) { return Difference(p, bar).box.width() == 1 && LevelAt(p, 63, 24) == 255; }},
            {u"塑料", "a coat of the swatch over the surfaces, through which the edges show", bar,
             [](auto& p) {
                 const std::vector<int> reds = Across(p, 0, 80, qRed);
                 // Column 5 lies in the ground and 42 in the bar. Their reds began at 80 and 150,
                 // so values below 15 mean that the green swatch covers both.
                 return reds[5] < 15 && reds[42] < 15 && qGreen(p.pixel(5, 24)) > 185;
             }},
            {u"正刻", "grey, lit on the edge that faces right", bar,
             [&](auto& p) { return isGrey(p) && LevelAt(p, 63, 24) > 230 && LevelAt(p, 31, 24) < 130; }},
            {u"反刻", "grey, lit on the other edge, as if it were cut in", bar,
             [&](auto& p) { return isGrey(p) && LevelAt(p, 31, 24) > 230 && LevelAt(p, 63, 24) < 130; }},
        });
}

TEST(ColourFilter, MetalWithoutStrengthLeavesThePicture) {
    const auto row = LabelsOf(ColourEffects()).indexOf(QStringLiteral("金属痕迹"));
    const QImage scene = Scene(64, 48);
    // indexOf returns a qsizetype, and the braces of the initialiser forbid narrowing it to int,
    // hence the cast.
    EXPECT_TRUE(Colour(scene, {.effect = static_cast<int>(row), .EffectStrength = 0}) == scene);
}

TEST(ColourFilter, EachEffectReadsItsStrengthAndTheSwatchAsItsRowSays) {
    const QImage scene = Scene(64, 48);
    // Row 0 is left out. Each other row is compared with its own result at default settings, so a
    // difference comes from the one value that was changed.
    for (int row = 1; row < std::ssize(ColourEffects()); ++row) {
        const ColourEffect& effect = ColourEffects()[row];
        SCOPED_TRACE(effect.label.toStdString());
        const QImage plain = Colour(scene, {.effect = row});
        EXPECT_TRUE(Colour(scene, {.effect = row, .EffectStrength = 30}) != plain);
        // Both sides are truth values, so the check works both ways: a row marked Always must
        // react to the swatch, and a row marked otherwise must ignore it while mono is off.
        EXPECT_EQ(Colour(scene, {.effect = row, .SwatchColour = kGreen}) != plain,
                  effect.swatch == SwatchUse::Always);
        EXPECT_EQ(Colour(scene, {.effect = row, .GradientCurve = {{300, 4}, {4, 300}}}) != plain,
                  effect.readsCurve);
        const QImage mono = Colour(scene, {.effect = row, .mono = true, .SwatchColour = kGreen});
        // Counts pixels with equal red and blue and a greater green, the shades that share the hue
        // of kGreen. With mono on, these must fill over 0.7 of the picture for each row that uses
        // the swatch at all, and not for a row marked Never.
        const double greens = MeanOf(mono, [](QRgb c) { return qRed(c) == qBlue(c) && qGreen(c) > qRed(c); });
        EXPECT_EQ(greens > 0.7, effect.swatch != SwatchUse::Never) << greens;
    }
}

TEST(ColourFilter, FullnessAndContrastReachTheirOwnSideOfAColour) {
    // Hue 240, half saturated.
    const QRgb blue = qRgb(100, 100, 200);
    // The first number of a point is the value and the second the position, so this curve gives 0
    // over its whole length.
    const FilterCurve lowest = {{0, 4}, {0, 300}};
    // The blue has hue 240, saturation one half and value 200. Half the hue is 120, a green; half
    // the saturation raises the lesser channels from 100 to 150. Contrast 150 stretches the
    // distance from 128 by one and a half: 100 becomes 86 and 200 becomes 236.
    const std::pair<ColourFilter, QRgb> cases[] = {{{.HueFullness = 50}, qRgb(100, 200, 100)},
                                                   {{.SaturationFullness = 50}, qRgb(150, 150, 200)},
                                                   {{.HueCurve = lowest}, qRgb(200, 100, 100)},
                                                   {{.SaturationCurve = lowest}, Grey(200)},
                                                   {{.ContrastDifference = 150}, qRgb(86, 86, 236)}};
    // Shifting by 0, 8 and 16 bits brings blue, green and red in turn into the lowest byte, which
    // is the one qBlue reads. The tolerance of 2 leaves room for rounding.
    for (const auto& [filter, wanted] : cases)
        for (const int shift : {0, 8, 16})
            EXPECT_NEAR(qBlue(Colour(PictureOf({blue}), filter).pixel(0, 0) >> shift), qBlue(wanted >> shift),
                        2)
                << std::hex << wanted;
}

TEST(ColourFilter, EachFlatteningTreatsEdgesInItsOwnWay) {
    const QImage halves = SpeckledHalves();
    const auto apply = [](QImage& p, int row) { p = Colour(p, {.StageList = {row}}); };
    // The bare edge is a jump of 140, from 60 to 200, and tells the three stages apart. The first
    // leaves it exactly so, the second breaks it into steps below 80, and the third overshoots it
    // to a spread above 160.
    ExpectEachAloneKeepsItsPromise(
        LabelsOf(ColourStages()), apply,
        {
            {u"色彩柔边平化", "specks go, the edge stays as it is", halves,
             [&](auto& p) { return HasLostItsSpecks(p) && Across(p, 40, 56) == Across(halves, 40, 56); }},
            {u"保留轮廓的柔边平化颜色",
             "specks go, and the contour keeps its colour at the end of a soft slope", halves,
             [](auto& p) {
                 // Column 48 is the first light one and must still be exactly 200, so the slope
                 // has to lie on the dark side.
                 return HasLostItsSpecks(p) && LevelAt(p, 48, 24) == 200 && Steepest(Across(p, 40, 56)) < 80;
             }},
            {u"色彩平化", "specks go, the edge is sharpened", halves,
             [](auto& p) { return HasLostItsSpecks(p) && Spread(Across(p, 40, 56)) > 160; }},
        });
    const QImage scene = Scene(64, 48);
    for (int row = 1; row < std::ssize(ColourStages()); ++row)
        EXPECT_TRUE(Colour(scene, {.StageList = {row}, .StageAmount = 30}) !=
                    Colour(scene, {.StageList = {row}, .StageAmount = 80}))
            << ColourStages()[row].label.toStdString();
}

TEST(ClarityFilter, EachModeDoesWhatItIsCalled) {
    const QImage places = Places();
    // Both measures read the same level row. In the untouched picture the source column grows
    // along it and the source line stays constant, so a bump in lines means that pixels moved up
    // or down.
    const auto columns = [](const QImage& p) { return Along(p, {0, 50}, {89, 50}, ColumnOf); };
    const auto lines = [](const QImage& p) { return Along(p, {0, 50}, {89, 50}, LineOf); };
    const auto apply = [](QImage& p, int row) { p = Clarity(p, {{row, 130}, {row, 130}}); };
    ExpectEachAloneKeepsItsPromise(
        LabelsOf(ClarityModes()), apply,
        {
            {u"模糊", "a blur that leaves all within a pixel of its place", places,
             [&](auto& p) {
                 // A blur mixes neighbours on both sides evenly. The mean shift must stay near one
                 // pixel, and the source line along the row must not vary, or the blur would have
                 // dragged the picture.
                 return !IsSharp(p) && Distance(p, places, ColumnOf) < 1.1 &&
                        Distance(p, places, LineOf) < 1.1 && Spread(lines(p)) == 0;
             }},
            {u"波纹", "a straight line becomes a wave", places,
             [&](auto& p) {
                 // Between three and five crests may appear, and neighbours may differ by one line
                 // at most: the wave must bend the picture without tearing it.
                 return IsSharp(p) && IsNear(Peaks(lines(p), 4), 4, 1) && Steepest(lines(p)) == 1;
             }},
            {u"锥形", "the middle swells", places,
             [](auto& p) {
                 // What is seen 20 pixels from the middle must come from less than 18.5, so the
                 // middle is magnified, and with hardly any turn. At 49 pixels the source is back
                 // in place, so the swelling ends at the rim.
                 return IsSharp(p) && Origin(p, 20).distance < 18.5 && Origin(p, 20).turn < 4 &&
                        IsNear(Origin(p, 49).distance, 49, 1);
             }},
            {u"漩涡", "the middle turns, the rim stays", places, IsSwirled},
            {u"径向缩放", "a blur away from the middle", places, IsBlurredAlongTheRays},
            {u"径向模糊", "a blur around the middle", places, IsBlurredAlongTheCircles},
            {u"油画", "specks go, the edge stays hard", SpeckledHalves(),
             [](auto& p) {
                 // The steepest step is still the full 140 between two neighbouring columns, so no
                 // tone in between was painted into the edge.
                 return HasLostItsSpecks(p) && Steepest(Across(p, 30, 60)) == 140 &&
                        Peaks(Across(p, 0, 95), 100) == 0;
             }},
            {u"马赛克", "tiles of one colour, 15 pixels wide", places,
             [&](auto& p) {
                 // The source column jumps by exactly one tile. The tile tested covers rows 86 to
                 // 100, which a grid of 15 counted from the top would cut at row 90.
                 return Steepest(columns(p)) == 15 &&
                        p.copy(15, 86, 15, 15) == NewPicture(15, 15, p.pixel(15, 86));
             }},
            {u"玻璃片", "panes, each of which shows its surroundings smaller", places,
             [&](auto& p) {
                 // Eight pixels span sixteen source columns, so a pane shows its surroundings at
                 // half size. The fall from one pane to the next gives the three peaks.
                 const std::vector<int> seen = columns(p);
                 return IsSharp(p) && seen[40] - seen[32] == 16 && Peaks(seen, 20) == 3;
             }},
            {u"模糊玻璃", "each pixel comes from a place of its own", places,
             [&](auto& p) { return IsSharp(p) && Peaks(lines(p), 8) > 15; }},
            {u"碎片模糊", "soft crumbs of the colours nearby", places,
             [&](auto& p) {
                 return !IsSharp(p) && Peaks(lines(p), 1) > 3 && IsNear(Spread(lines(p)), 7, 4);
             }},
        });
}

TEST(ClarityFilter, EachDirectionHasItsOwnValues) {
    const QImage places = Places();
    // A wave that runs across the picture moves pixels up and down.
    for (const auto& [name, movesAlong] : {std::pair{u"波纹", false},
                                           {u"锥形", true},
                                           {u"径向缩放", true},
                                           {u"马赛克", true},
                                           {u"玻璃片", true},
                                           {u"模糊玻璃", true},
                                           {u"碎片模糊", true}}) {
        SCOPED_TRACE(QString::fromUtf16(name).toStdString());
        const ClarityGroup strong{RowOf(ClarityModes(), name), 170}, weak{strong.mode, 105};
        // Divides the shift seen in red, the columns, by the shift seen in green, the lines. The
        // ratio is above 1 when pixels move mostly sideways, and it does not depend on how strong
        // the mode is overall.
        const auto sideways = [&](const QImage& p) {
            return Distance(p, places, qRed) / Distance(p, places, qGreen);
        };
        const double across = sideways(Clarity(places, {strong, weak})),
                     upright = sideways(Clarity(places, {weak, strong}));
        // Exchanging the strong and the weak group has to turn the ratio over, from above 1.3 to
        // below 1 / 1.3. A mode that used one value for both directions would give the same ratio
        // twice and fail.
        EXPECT_GT(movesAlong ? across : upright, 1.3);
        EXPECT_LT(movesAlong ? upright : across, 1 / 1.3);
    }

    const QImage dot = Painted(21, 21, [](int x, int y) { return Grey(x == 10 && y == 10 ? 255 : 0); });
    // The box of changed pixels measures the reach of the blur: 70 above neutral gives a width of
    // 7, and 30 gives a height of 3. The first group acts across and the second upright.
    EXPECT_EQ(Difference(Clarity(dot, {{kClarityBlur, 170}, {kClarityBlur, 130}}), dot).box.size(),
              QSize(7, 3));

    // A wide brush paints over an upright hair, and along a level one.
    const QImage hairs = Painted(41, 41, [](int x, int y) { return Grey(x == 20 || y == 20 ? 255 : 0); });
    const int oil = RowOf(ClarityModes(), u"油画");
    // The result is compared with plain black and not with the hairs, so the box encloses what is
    // left: the full width of the level hair, one pixel high.
    EXPECT_EQ(Difference(Clarity(hairs, {{oil, 140}, {oil, 100}}), NewPicture(41, 41, Grey(0))).box.size(),
              QSize(41, 1));

    const int ripple = RowOf(ClarityModes(), u"波纹"), swirl = RowOf(ClarityModes(), u"漩涡");
    // With 200 as the third value about ten crests appear, where the default gave about four in
    // the test of the modes.
    EXPECT_NEAR(Peaks(Along(Clarity(places, {{ripple, 130, 200}}), {0, 50}, {100, 50}, LineOf), 4), 10, 1);
    // The spans place the centre from the bottom left, and a greater range narrows the ellipse.
    const QRect turned =
        Difference(Clarity(places, {{swirl, 200, 80, 200}, {swirl, 200, 60, 150}}), places).box;
    // Span 80 puts the centre at column 40. Span 60 puts it 30 above the bottom, which is row 70
    // counted from the top.
    EXPECT_LE((turned.center() - QPoint(40, 70)).manhattanLength(), 3);
    // Size falls as the range grows: 80 / 2.0 gives a width of 40 for range 200, and 80 / 1.5
    // gives a height of 53 for range 150.
    EXPECT_NEAR(turned.width(), 40, 5);
    EXPECT_NEAR(turned.height(), 53, 5);
}

TEST(ClarityFilter, DarkeningDarkens) {
    EXPECT_LT(LevelAt(Clarity(GraysOf({150}), {.surface = {RowOf(ToneOperations(), u"减暗"), 100}}), 0, 0),
              110);
}

TEST(DisplaceFilter, EachTextureShowsWhatItIsCalled) {
    const QImage bar = Bar(), even = NewPicture(180, 120, kDarkRed);
    // Edges all over the right half.
    const QImage busy =
        Painted(160, 60, [](int x, int y) { return x >= 80 && (x + y) % 2 ? Grey(140) : kDarkRed; });
    // The edge lies on the grid of the blots.
    const QImage step = Painted(96, 48, [](int x, int) { return x > 32 ? kLightBlue : kDarkRed; });
    // Both areas keep a distance from the border at column 80, 40 pixels on the calm side and 30
    // on the other, so that soft clouds or gas spilling over it do not disturb the means.
    const QRect calm(0, 0, 40, 60), edges(110, 0, 50, 60);
    const auto apply = [](QImage& p, int row) { p = Displace(p, {{row}}); };
    ExpectEachAloneKeepsItsPromise(
        LabelsOf(DisplaceEffects()), apply,
        {
            {u"速写", "dark lines on white paper", bar,
             [](auto& p) {
                 // The paper must be pure white over the flat stretches, while a dark line must
                 // appear within a few pixels of each of the bar's edges, at 32 and 64.
                 return p.allGray() && Least(Across(p, 0, 25)) == 255 && Least(Across(p, 38, 58)) == 255 &&
                        Least(Across(p, 28, 35)) < 100 && Least(Across(p, 60, 67)) < 100;
             }},
            {u"星空", "a black sky with bright stars in every quarter", even,
             [](auto& p) {
                 // The four areas of 90 by 60 divide the picture exactly. Each needs a star of at
                 // least 150, while the next check keeps over 0.7 of all pixels below level 10.
                 for (const QPoint corner : {QPoint(0, 0), {90, 0}, {0, 60}, {90, 60}})
                     if (Most(GreensOf(p.copy({corner, QSize(90, 60)}))) < 150) return false;
                 return MeanOf(p, [](QRgb c) { return LevelOf(c) < 10; }) > 0.7;
             }},
            {u"星空", "coloured gas where the picture has edges", busy,
             [&](auto& p) {
                 return MeanOf(p, ChromaOf, calm) < 5 && MeanOf(p, ChromaOf, edges) > 20 &&
                        MeanOf(p, LevelOf, calm) < 40;
             }},
            {u"蓝天白云", "a blue sky that gets paler towards the horizon", even,
             [](auto& p) {
                 const QRgb top = p.pixel(90, 10), bottom = p.pixel(90, 110);
                 return qBlue(top) > qGreen(top) + 50 && qGreen(top) > qRed(top) + 30 &&
                        qRed(bottom) > qRed(top) + 15;
             }},
            {u"蓝天白云", "white clouds where the picture has edges", busy,
             [&](auto& p) {
                 return MeanOf(p, qRed, edges) > 180 && MeanOf(p, ChromaOf, edges) < 25 &&
                        MeanOf(p, ChromaOf, calm) > 100;
             }},
            {u"轮廓色块化", "a string of blots along a contour", step,
             [&](auto& p) {
                 // The edge is at column 32. The box bounds how far the blots may reach to either
                 // side, and the spread down column 31 shows that they are separate blots and not
                 // an even stripe.
                 const QRect blots = Difference(p, step).box;
                 return blots.left() > 12 && blots.right() < 50 && Spread(Along(p, {31, 8}, {31, 40})) > 10;
             }},
        });
}

TEST(DisplaceFilter, EachStrengthStrengthensItsOwnEffect) {
    const QImage scene = Scene(80, 60);
    for (int row = 1; row < std::ssize(DisplaceEffects()); ++row) {
        const DisplaceEffect& effect = DisplaceEffects()[row];
        // An effect with several parameters has no single strength to turn up, so just those with
        // exactly one are compared.
        if (effect.parameters.size() != 1) continue;
        // The sketch begins with white paper.
        const QImage start = row == DisplaceFilter::kSketch ? NewPicture(80, 60, Grey(255)) : scene;
        const auto change = [&](int value) {
            DisplaceFilter filter{{row}};
            // value is a pointer to a member of DisplaceFilter, so the table of effects itself
            // says which field belongs to the row.
            filter.*effect.parameters[0].value = value;
            return Distance(Displace(scene, filter), start, qGreen);
        };
        EXPECT_GT(change(97), 1.3 * change(25)) << effect.label.toStdString();
    }
}

TEST(DisplaceFilter, TheAnglesChooseTheWarpsSector) {
    const QImage grey = NewPicture(101, 101, Grey(100)), mask = NewPicture(101, 101, Grey(200));
    // The angles are hundredths of a full turn: 25 is 90 degrees and 75 is 270. In the third case
    // the start lies beyond the end and the sector still covers the span between them, 90 to 180.
    // An offset of 50 turns the first sector by half a circle.
    const struct {
        int start, end, offset;
        int first, last;  // degrees
    } cases[] = {{0, 25, 0, 0, 90}, {0, 75, 0, 0, 270}, {50, 25, 0, 90, 180}, {0, 25, 50, 180, 270}};
    for (const auto& c : cases) {
        DisplaceFilter filter{{DisplaceFilter::kWarp}, 0, mask};
        const auto& parameters = DisplaceEffects()[DisplaceFilter::kWarp].parameters;
        for (const auto& [label, value] :
             {std::pair{u"始角度:", c.start}, {u"终角度:", c.end}, {u"偏移量:", c.offset}})
            filter.*parameters[RowOf(parameters, label)].value = value;
        const std::vector<int> ring = Around(Displace(grey, filter), {50, 50}, 35);
        // The samples at 15, 45 and so on up to 345 stay 15 degrees away from the borders of each
        // sector, so rounding there cannot decide the result. The mask's 200 must appear inside
        // and the picture's 100 outside.
        for (int degrees = 15; degrees < 360; degrees += 30)
            EXPECT_EQ(ring[degrees], degrees > c.first && degrees < c.last ? 200 : 100)
                << &c - cases << ' ' << degrees;
    }
}

TEST(DisplaceFilter, TexturesAreLaidInTheMode) {
    constexpr int kMultiply = 3, kScreen = 9;
    const QImage scene = Scene(80, 60);
    using enum DisplaceFilter::Effect;
    for (const int effect : {kNone, kSketch, kStarrySky, kBlueSky, kFlame, kWarp}) {
        // Multiplying two levels cannot give more than either of them, and screening cannot give
        // less. The mean green must therefore fall or rise against mode 0, and by more than 3
        // levels, so that rounding alone does not pass.
        const auto light = [&](int mode) { return MeanOf(Displace(scene, {{effect}, mode}), qGreen); };
        EXPECT_LT(light(kMultiply) + 3, light(0)) << effect;
        EXPECT_GT(light(kScreen) - 3, light(0)) << effect;
    }
}

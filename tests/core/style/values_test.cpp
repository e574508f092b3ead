/*
 * Changes one value of a layer style at a time and measures what that does to the picture. Most
 * tests build a base style, render it through With on the shared grey ground, and render it again
 * with a small lambda that alters a copy of the style. The two results are then compared by box,
 * mean shade, single pixels or a row of levels. The last test leaves the styles and spreads the
 * contents of the square outwards with ApplyExpand.
 */
#include "core/style/content_scale.h"
#include "core/style/style_fixture.h"

// What the single values of the styles mean. All are tried on a square of middle grey, from 30 to 69.
namespace {

constexpr int kDarken = 2, kLighten = 8;
constexpr QRgb kBlue = qRgb(0, 0, 255);

const QImage& Ground() {
    // Built at the first call and shared by the tests from then on, so it has to stay unchanged:
    // it is also what the results are compared with.
    static const QImage ground = NewPicture(100, 100, Grey(128));
    return ground;
}

// The selection is the square, so a change outside x and y 30 to 69 comes from an effect that
// reaches beyond it.
QImage With(const LayerStyles& styles) {
    return Styled(Ground(), Selected({kSquare}), styles);
}

// The styles, with what `change` does to them.
QImage With(LayerStyles styles, const std::function<void(LayerStyles&)>& change) {
    // The styles came by value, so the caller's base stays as it was and can serve for the next
    // change.
    change(styles);
    return With(styles);
}

// Each channel of the picture, held to the ground's by `choose`.
QImage Held(const QImage& picture, const int& (*choose)(const int&, const int&)) {
    // The function may return a reference to the temporary 128. That lives until the end of the
    // full expression, and qRgb has read it by then.
    return Painted(100, 100, [&](int x, int y) {
        const QRgb c = picture.pixel(x, y);
        return qRgb(choose(qRed(c), 128), choose(qGreen(c), 128), choose(qBlue(c), 128));
    });
}

// Compares raw bytes, alpha included. The length is taken from the first picture alone, so both
// must have the same size and format, or the second is read past its end.
int Farthest(const QImage& a, const QImage& b) {
    int most = 0;
    for (qsizetype i = 0; i < a.sizeInBytes(); ++i)
        most = std::max(most, std::abs(a.constBits()[i] - b.constBits()[i]));
    return most;
}

// How much black has been laid on the ground.
double Shade(const QImage& picture) {
    // The mean runs over the whole picture, so the figure grows with the area of a shadow as well
    // as with its strength. Green can stand for the other channels because ground and shadow are
    // both without colour.
    return 128 - MeanOf(picture, qGreen);
}

}  // namespace

// 变暗 keeps of an effect what darkens, 变亮 what lightens.
TEST(StyleValues, EveryEffectLaysItsColourByItsMode) {
    // The lambdas capture nothing, which lets them turn into plain function pointers. The values
    // are given by position, so a new field among the first ones of a style would shift them.
    const struct {
        const char* name;
        LayerStyles (*in)(int mode);
    } effects[] = {{"drop shadow",
                    [](int m) -> LayerStyles {
                        return {.dropShadow = {true, m, kBlue}};
                    }},
                   {"inner shadow",
                    [](int m) -> LayerStyles {
                        return {.innerShadow = {true, m, kBlue}};
                    }},
                   {"outer glow",
                    [](int m) -> LayerStyles {
                        return {.outerGlow = {true, m, 128, 0, kBlue}};
                    }},
                   {"inner glow",
                    [](int m) -> LayerStyles {
                        return {.innerGlow = {true, m, 128, 0, kBlue}};
                    }},
                   {"satin",
                    [](int m) -> LayerStyles {
                        return {.satin = {true, m, kBlue, kBlue}};
                    }},
                   {"colour",
                    [](int m) -> LayerStyles {
                        return {.colorOverlay = {true, m, kBlue}};
                    }},
                   {"pattern", [](int m) -> LayerStyles {
                        return {.patternOverlay = {true, m}, .pattern = NewPicture(4, 4, kBlue)};
                    }}};
    for (const auto& [name, in] : effects) {
        SCOPED_TRACE(name);
        const QImage normal = With(in(0));
        // Blue must rise and red must fall first. An effect that did nothing would otherwise pass
        // the two comparisons below, since the bare ground held to itself is the same ground.
        EXPECT_GT(MeanOf(normal, qBlue), 128);
        EXPECT_LT(MeanOf(normal, qRed), 128);
        // If blue laid normally turns 128, 128, 128 into 64, 64, 191, darkening must give 64, 64,
        // 128 and lightening 128, 128, 191. The 2 leaves room for rounding.
        EXPECT_LE(Farthest(With(in(kDarken)), Held(normal, std::min<int>)), 2);
        EXPECT_LE(Farthest(With(in(kLighten)), Held(normal, std::max<int>)), 2);
    }
}

TEST(StyleValues, OfTheShadows) {
    // At an angle of 90 the shadow falls to the right. More distance therefore moves the right
    // side of the box and leaves its height alone, while more size pushes out all four sides.
    const LayerStyles drop{
        .dropShadow = {.on = true, .color = kBlack, .angle = 90, .distance = 10, .decay = 1}};
    const auto dropBox = [&](const auto& change) { return Difference(With(drop, change), Ground()).box; };
    const QRect box = Difference(With(drop), Ground()).box;
    EXPECT_EQ(dropBox([](auto& s) { s.dropShadow.distance += 6; }).right(), box.right() + 6);
    EXPECT_EQ(dropBox([](auto& s) { s.dropShadow.distance += 6; }).height(), box.height());
    EXPECT_EQ(dropBox([](auto& s) { s.dropShadow.size += 4; }), box + (QMargins() + 4));
    // A high decay must take away more than half of the shade, not merely some of it.
    EXPECT_LT(Shade(With(drop, [](auto& s) { s.dropShadow.decay = 100; })), Shade(With(drop)) / 2);

    const LayerStyles inner{
        .innerShadow = {.on = true, .color = kBlack, .angle = 90, .distance = 6, .decay = 1, .size = 100}};
    const double shade = Shade(With(inner));
    EXPECT_GT(Shade(With(inner, [](auto& s) { s.innerShadow.distance = 14; })), 1.5 * shade);
    EXPECT_LT(Shade(With(inner, [](auto& s) { s.innerShadow.decay = 100; })), 0.8 * shade);
    // It lies at one side, until it begins so far inside that it comes from all.
    const auto shadedSides = [](const QImage& result) {
        // Both places lie one pixel inside the square, at the left and the right edge, halfway
        // down.
        return std::pair(LevelAt(result, 31, 50) < 128, LevelAt(result, 68, 50) < 128);
    };
    EXPECT_EQ(shadedSides(With(inner)), std::pair(false, true));
    EXPECT_EQ(shadedSides(With(inner, [](auto& s) { s.innerShadow.angle = 270; })), std::pair(true, false));
    EXPECT_EQ(shadedSides(With(inner, [](auto& s) { s.innerShadow.size = 30; })), std::pair(true, true));
}

// Noise makes an effect stronger and weaker from pixel to pixel; jitter makes it of many colours.
TEST(StyleValues, NoiseAndJitter) {
    const Shadow shadow{.on = true, .color = kBlack, .angle = 90, .distance = 20, .decay = 1, .size = 20};
    const Glow glow{.on = true, .color = kBlack, .decay = 0, .size = 20};
    const struct {
        const char* name;
        LayerStyles styles;
        // Returns a reference, so that one loop can read the even effect and then set whichever
        // field the case is about.
        int& (*value)(LayerStyles&);
        // 75 lies outside the square, for the outer effects, and 65 inside it. Going down such a
        // column the distance to the edge stays the same, so without noise the levels hardly
        // differ.
        int column;  // through an even part of it
        bool coloured;
    } cases[] = {
        {"drop shadow",
         {.dropShadow = shadow},
         [](LayerStyles& s) -> int& { return s.dropShadow.noise; },
         75},
        {"inner shadow",
         {.innerShadow = shadow},
         [](LayerStyles& s) -> int& { return s.innerShadow.noise; },
         65},
        {"outer glow", {.outerGlow = glow}, [](LayerStyles& s) -> int& { return s.outerGlow.noise; }, 75},
        {"inner glow", {.innerGlow = glow}, [](LayerStyles& s) -> int& { return s.innerGlow.noise; }, 65},
        {"outer jitter",
         {.outerGlow = glow},
         [](LayerStyles& s) -> int& { return s.outerGlow.jitter; },
         75,
         true},
        {"inner jitter",
         {.innerGlow = glow},
         [](LayerStyles& s) -> int& { return s.innerGlow.jitter; },
         65,
         true}};
    // A copy, because the table is const and the styles are changed below.
    for (auto c : cases) {
        SCOPED_TRACE(c.name);
        // Holds the case by reference and renders anew at each call, so the second call sees the
        // value set in between.
        const auto levels = [&] { return Along(With(c.styles), {c.column, 40}, {c.column, 60}); };
        EXPECT_LE(Spread(levels()), 2);
        c.value(c.styles) = 100;
        EXPECT_GT(Spread(levels()), 15);
        // Black noise on grey has no chroma at all, so a mean of exactly 0 tells noise from
        // jitter.
        EXPECT_EQ(MeanOf(With(c.styles), ChromaOf) > 0, c.coloured);
    }
}

TEST(StyleValues, OfTheOuterGlow) {
    const LayerStyles glow{
        .outerGlow = {.on = true, .opacity = 255, .color = kBlack, .decay = 60, .range = 60, .size = 20}};
    // Starts at the first pixel outside the square and goes right, away from it.
    const auto outwards = [&](const auto& change) { return Along(With(glow, change), {70, 50}, {88, 50}); };
    const std::vector<int> plain = outwards([](auto&) {});
    // A flat row would count as sorted too, so the spread has to show that there is a ramp. Black
    // is strongest at the square, hence the levels rise outwards; without centred they fall.
    EXPECT_TRUE(std::ranges::is_sorted(plain) && Spread(plain) > 100);
    const std::vector<int> turned = outwards([](auto& s) { s.outerGlow.centred = false; });
    EXPECT_TRUE(std::ranges::is_sorted(turned, std::greater()) && Spread(turned) > 100);
    // Either shortens the ramp, so that more of the ring has its full strength.
    EXPECT_LT(outwards([](auto& s) { s.outerGlow.decay = 20; })[10], plain[10] - 30);
    EXPECT_LT(outwards([](auto& s) { s.outerGlow.range = 20; })[10], plain[10] - 30);
}

TEST(StyleValues, OfTheBevel) {
    // The light comes from the upper right.
    constexpr QPoint kLit(50, 30), kShaded(50, 69), kFace(50, 50);
    // Hard slopes and full opacities give large differences, and a size of 16 leaves the middle of
    // the square as a flat face.
    const LayerStyles bevel{.bevel = {.on = true,
                                      .technique = Bevel::ChiselHard,
                                      .size = 16,
                                      .baseColor = Grey(140),
                                      .light = {0.5, 0.25},
                                      .highlightOpacity = 255,
                                      .shadowOpacity = 255}};
    const QImage plain = With(bevel);
    const struct {
        const char* says;
        std::function<void(LayerStyles&)> change;
        QPoint place;
        int (*measure)(QRgb);
        // With -100 a change of -120 passes and one of -80 does not.
        int by;  // at least; below 0 it falls
        // A place that must keep its very pixel, which shows that the value acts on its own part
        // of the bevel. Cases without one skip that check.
        std::optional<QPoint> untouched;
    } cases[] = {
        {"the base colour fills the face", [](auto& s) { s.bevel.baseColor = kBlue; }, kFace, ChromaOf, 120},
        {"the highlight has its colour", [](auto& s) { s.bevel.highlightColor = kBlue; }, kLit, qRed, -100},
        {"the shadow has its colour", [](auto& s) { s.bevel.shadowColor = kBlue; }, kShaded, qBlue, 50},
        {"变暗 takes the highlight", [](auto& s) { s.bevel.highlightMode = kDarken; }, kLit, qGreen, -30,
         kShaded},
        {"变亮 takes the shadow", [](auto& s) { s.bevel.shadowMode = kLighten; }, kShaded, qGreen, 5, kLit},
        {"the centre is lit", [](auto& s) { s.bevel.centreLight = 255; }, kFace, qGreen, 30, kLit},
        {"a smooth slope is less deep", [](auto& s) { s.bevel.technique = Bevel::Smooth; }, kShaded, qGreen,
         3, kFace},
        {"a narrow slope ends sooner", [](auto& s) { s.bevel.size = 2; }, kLit + QPoint(0, 3), qGreen, -20,
         kFace},
        {"a flat contour leaves the base colour", [](auto& s) { s.bevel.contour.table.fill(0); }, kLit,
         qGreen, -30, kFace},
        {"an emboss lies outside too", [](auto& s) { s.bevel.style = Bevel::Emboss; }, kLit - QPoint(0, 5),
         qGreen, 30, kFace}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.says);
        const QImage result = With(bevel, c.change);
        const int by = c.measure(result.pixel(c.place)) - c.measure(plain.pixel(c.place));
        EXPECT_TRUE(c.by > 0 ? by >= c.by : by <= c.by) << by;
        if (c.untouched) {
            EXPECT_EQ(result.pixel(*c.untouched), plain.pixel(*c.untouched));
        }
    }

    // Each opacity weighs its own mode.
    LayerStyles blended = bevel;
    // At opacity 0 the highlight does not vanish: the lit pixel is again that of the plain bevel,
    // which has full opacity and the default mode. The opacity thus weighs the chosen mode against
    // that, and the other side must not move.
    blended.bevel.highlightMode = kDarken;
    blended.bevel.shadowMode = kLighten;
    const auto sides = [&](const QImage& result) {
        return std::pair(result.pixel(kLit), result.pixel(kShaded));
    };
    const auto [lit, shaded] = sides(With(blended));
    EXPECT_EQ(sides(With(blended, [](auto& s) { s.bevel.highlightOpacity = 0; })),
              std::pair(plain.pixel(kLit), shaded));
    EXPECT_EQ(sides(With(blended, [](auto& s) { s.bevel.shadowOpacity = 0; })),
              std::pair(lit, plain.pixel(kShaded)));
}

TEST(StyleValues, OfTheTextureOfABevel) {
    // The pattern has two equal rows, 40 beside 220, so its relief changes from left to right and
    // one row of pixels is enough to see it.
    const LayerStyles textured{.bevel = {.on = true, .textured = true, .textureScale = 50, .textureDepth = 0},
                               .pattern = GraysOf({40, 220, 40, 220}, 2)};
    // Keeps four pixels away from the edges of the square, where the slopes of the bevel itself
    // would be steepest.
    const auto across = [&](const auto& change) { return Along(With(textured, change), {34, 50}, {65, 50}); };
    const std::vector<int> plain = across([](auto&) {});
    EXPECT_EQ(Peaks(plain, 60), 1);
    EXPECT_EQ(Peaks(across([](auto& s) { s.bevel.textureScale = 20; }), 60), 3);
    // The depth counts from 0 as the plain case: -128 halves the steepest step, give or take 5.
    EXPECT_NEAR(Steepest(across([](auto& s) { s.bevel.textureDepth = -128; })), Steepest(plain) / 2, 5);
    EXPECT_LT(Steepest(across([](auto& s) { s.bevel.textured = false; })), 5);
}

TEST(StyleValues, OfTheSatin) {
    const LayerStyles satin{.satin = {true, 0, kWhite, kBlue, 100, {1, 0.5}, 30, 0}};
    // White has a red of 255 and blue has none, so low values along this row mark the blue band,
    // from the left edge to the middle.
    const auto reds = [&](const auto& change) {
        return Along(With(satin, change), {30, 50}, {50, 50}, qRed);
    };
    // Counts the pixels at the lowest red, which is the width of the band where it is fully blue.
    const auto band = [](const std::vector<int>& reds) { return std::ranges::count(reds, Least(reds)); };
    const QImage plain = With(satin);
    EXPECT_LE(Farthest(CopyRect(plain, {50, 50, 1, 1}), NewPicture(1, 1, kWhite)), 1);
    EXPECT_LE(Farthest(CopyRect(plain, {31, 50, 1, 1}), NewPicture(1, 1, kBlue)), 1);
    // Swapping the two parts of the direction mirrors the satin at the diagonal. The square is its
    // own mirror image there, so (50, 31) must equal (31, 50).
    EXPECT_EQ(With(satin, [](auto& s) { s.satin.direction = {0.5, 1}; }).pixel(50, 31), plain.pixel(31, 50));
    EXPECT_EQ(band(reds([](auto& s) { s.satin.distance = 60; })), 2 * band(reds([](auto&) {})));
    // A larger size softens the border of the band, so no single step may be as high as 60.
    EXPECT_LT(Steepest(reds([](auto& s) { s.satin.size = 12; })), 60);
    EXPECT_LT(qBlue(With(satin, [](auto& s) { s.satin.contour.table.fill(0); }).pixel(31, 50)), 128);
    // The colour of the edge spreads over the end of the band.
    const std::vector<int> spread = reds([](auto& s) { s.satin.outline = 12; });
    EXPECT_LT(spread[8], 128);
    EXPECT_GT(spread[18], 250);
}

TEST(StyleValues, OfTheOverlays) {
    const LayerStyles gradient{
        .gradientOverlay = {.on = true, .shape = GradientOverlay::Box, .baseOpacity = 0, .opacity = 100}};
    const QImage moved = With(gradient, [](auto& s) {
        // Percentages of the square's box: 30 + 25% of 40 = 40 across and 30 + 75% of 40 = 60
        // down, the place tested below.
        s.gradientOverlay.centreX = 25;
        s.gradientOverlay.centreY = 75;
    });
    EXPECT_LT(LevelAt(moved, 40, 60), 3);  // where the gradient begins
    const auto centreWithBase = [&](bool chosen) {
        return qBlue(With(gradient, [=](auto& s) {
                         s.gradientOverlay.baseColor = kBlue;
                         s.gradientOverlay.baseOpacity = 50;
                         s.gradientOverlay.baseColorSet = chosen;
                     }).pixel(50, 50));
    };
    EXPECT_NEAR(centreWithBase(false), 127, 2);
    // Halfway from the ground's 128 to the 255 of blue is 191.
    EXPECT_NEAR(centreWithBase(true), 191, 2);

    // Light above, dark below.
    const LayerStyles pattern{.patternOverlay = {.on = true, .opacity = 100},
                              .pattern = GraysOf({220, 220, 40, 40}, 2)};
    EXPECT_NEAR(LevelAt(With(pattern), 50, 35), 220, 1);
    EXPECT_NEAR(LevelAt(With(pattern, [](auto& s) { s.patternOverlay.offsetY = 50; }), 50, 35), 40, 1);
    // Half of the light row over the ground: (220 + 128) / 2 = 174.
    EXPECT_NEAR(LevelAt(With(pattern, [](auto& s) { s.patternOverlay.opacity = 50; }), 50, 35), 174, 1);
}

TEST(StyleValues, OfScaledContents) {
    const QImage before =
        Painted(100, 100, [](int x, int y) { return Grey(kSquare.contains(x, y) ? 200 : 100); });
    const auto outwards = [&](const ContentScale& scale) {
        QImage picture = before;
        ApplyExpand(picture, Selected({kSquare}), scale, Expansion::Whole);
        // The places lie 6 and 16 pixels beyond the square. Dividing by 10 drops the last digit,
        // so 19 stands for 190 to 199, and an opacity of 55 gives about 100 + 55 = 155, so 15.
        return std::vector{LevelAt(picture, 75, 50) / 10, LevelAt(picture, 85, 50) / 10};
    };
    EXPECT_EQ(outwards({.hardness = 100}), std::vector({19, 10}));
    EXPECT_EQ(outwards({.size = 100, .hardness = 100}), std::vector({19, 19}));
    EXPECT_EQ(outwards({.hardness = 100, .opacity = 55}), std::vector({15, 10}));
    EXPECT_EQ(outwards({.hardness = 100, .mode = kDarken}), std::vector({10, 10}));
}

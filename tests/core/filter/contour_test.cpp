/*
 * Renders the contour effects on small pictures and measures where light, dark and colour end up.
 * The effects come from four lists, and a test picks one by writing its row number into the
 * matching `ContourFilter` member. `ExpectPromises` does so for a whole list, pairing labels with
 * a check on the result; other tests loop over the rows and compare renders with each other. The
 * helpers that read pixels count from the dot at (60, 60) or from the edges of the bar, so their
 * numbers hold for those pictures alone.
 */
#include "core/base/geometry.h"
#include "core/filter/pages.h"

namespace {

// Values for `ContourFilter::mode`. The tests count on the first to darken the grey and on the
// second to lighten it.
constexpr int kMultiply = 3, kScreen = 9;

// An even grey with one contour, at (60, 60): that lies on the grid of every effect.
QImage Dot() {
    return Painted(121, 121, [](int x, int y) { return Grey(x == 60 && y == 60 ? 200 : 120); });
}

// How much darker the grey has become so far from the dot.
int Shade(const QImage& dot, int right, int down) {
    // The 120 is the even grey of `Dot`, so a level of 90 gives 30, and a place that became
    // lighter gives a negative shade.
    return 120 - LevelAt(dot, 60 + right, 60 + down);
}

// The same contour, around which red and green tell where a colour came from.
QImage PlacesAroundADot() {
    // Six levels for each pixel away from the dot: 5 to the right gives a red of 158. The clamp
    // flattens this beyond 21 pixels to the left or above and 18 to the right or below, so farther
    // origins cannot be told apart.
    const auto level = [](int at) { return std::clamp(128 + (at - 60) * 6, 0, 240); };
    return Painted(121, 121,
                   [=](int x, int y) { return qRgb(level(x), level(y), x == 60 && y == 60 ? 255 : 250); });
}

// Whether the place so far from the dot shows the colour of another one.
bool Shows(const QImage& places, QPoint place, QPointF origin, double margin = 1.2) {
    // Undoes the ramp of `PlacesAroundADot`: a red of 158 means 5 pixels to the right of the dot.
    // `origin` and `margin` are in pixels as well.
    const QRgb color = places.pixel(QPoint(60, 60) + place);
    return IsNear((qRed(color) - 128) / 6.0, origin.x(), margin) &&
           IsNear((qGreen(color) - 128) / 6.0, origin.y(), margin);
}

// A grey of 110 that rises to 190 at column 40 and falls again at column 80.
QImage Bar() {
    return Painted(121, 121, [](int x, int) { return Grey(x >= 40 && x < 80 ? 190 : 110); });
}

// `Bar` is the same in every row, so one row stands for the picture.
int Across(const QImage& bar, int x) {
    return LevelAt(bar, x, 55);
}

// `filter` is a copy that `apply` reuses. Just the member behind `row` is overwritten between
// runs, so the mode, the amplitude and the rest stay as the caller set them.
void ExpectPromises(const std::vector<ContourEffect>& list, int ContourFilter::*row, ContourFilter filter,
                    const std::vector<Promise>& promises) {
    const auto apply = [&](QImage& picture, int chosen) {
        filter.*row = chosen;
        RenderContourEffects(picture, filter);
    };
    ExpectEachAloneKeepsItsPromise(LabelsOf(list), apply, promises);
}

}  // namespace

TEST(ContourFilter, EachLineHasItsShape) {
    const QImage dot = Dot();
    // Down is positive, so (10, -10) and (-10, 10) lie on the rising diagonal. Comparing with the
    // flags also demands that a stroke which does not belong is absent, and the last test keeps
    // the space between the strokes clear.
    const auto diagonals = [](bool rising, bool falling) {
        return [=](const QImage& p) {
            return (Shade(p, 10, -10) > 40) == rising && (Shade(p, -10, 10) > 40) == rising &&
                   (Shade(p, 10, 10) > 40) == falling && (Shade(p, -10, -10) > 40) == falling &&
                   Shade(p, 10, 0) == 0;
        };
    };
    ExpectPromises(
        ContourLines(), &ContourFilter::line, {.mode = kMultiply, .Amplitude = 20},
        {
            {u"柔软", "a disc that fades towards its rim", dot,
             [](auto& p) {
                 // The amplitude of 20 is the radius here. The place (-17, -17) is about 24 pixels
                 // away, inside a square of that size but outside the disc, which tells the two
                 // shapes apart.
                 return Shade(p, -3, 0) > Shade(p, -10, 0) + 10 && Shade(p, -10, 0) > Shade(p, -17, 0) + 10 &&
                        Shade(p, -17, -17) == 0;
             }},
            {u"平点", "a square that is even into its corners", dot,
             [](auto& p) {
                 return Shade(p, -3, 0) > 20 && Shade(p, -17, 17) == Shade(p, -3, 0) && Shade(p, -23, 0) == 0;
             }},
            {u"透镜", "a disc that is clear in its middle and dark at its rim", dot,
             [](auto& p) { return Shade(p, -17, 0) > Shade(p, -3, 0) + 20 && Shade(p, -17, -17) == 0; }},
            {u"磨砂", "grain, far to the right", dot,
             [](auto& p) {
                 // Both checks lie on row 55, 5 above the dot: grain from column 40 to 120,
                 // nothing at column 35.
                 return Peaks(Along(p, {40, 55}, {120, 55}), 8) > 10 && Shade(p, -25, -5) == 0;
             }},
            {u"左单段纹", "a stroke that rises from the left", dot, diagonals(true, false)},
            {u"右单段纹", "a stroke that rises from the right", dot, diagonals(false, true)},
            {u"双段纹", "a cross of both", dot, diagonals(true, true)},
        });
}

TEST(ContourFilter, EachLineFollowsItsModeAndItsLimits) {
    const QImage dot = Dot();
    const double before = MeanOf(dot, LevelOf);
    for (int line = 1; line < std::ssize(ContourLines()); ++line) {
        SCOPED_TRACE(ContourLines()[line].label.toStdString());
        // The change in mean level against the untouched dot: positive when the line lightens,
        // negative when it darkens.
        const auto gain = [&](int mode, int high) {
            return MeanOf(Contour(dot, {.mode = mode, .line = line, .HighRange = high, .Amplitude = 20}),
                          LevelOf) -
                   before;
        };
        EXPECT_GT(gain(kScreen, 100), 0);
        // Under multiply a stronger line has the smaller gain, so this says that a high range of
        // 100 darkens more than one of 0. The next check says that even 0 still darkens.
        EXPECT_LT(gain(kMultiply, 100), gain(kMultiply, 0));
        EXPECT_LT(gain(kMultiply, 0), 0);
        if (!(ContourLines()[line].reads & ContourEffect::kAmplitude)) continue;
        // The changed area reaches one amplitude up and one down: about 12 pixels high for 6,
        // about 40 for 20.
        for (const int amplitude : {6, 20})
            EXPECT_NEAR(
                Difference(Contour(dot, {.mode = kMultiply, .line = line, .Amplitude = amplitude}), dot)
                    .box.height(),
                2 * amplitude, 2);
    }
}

TEST(ContourFilter, NothingIsDrawnFarFromACutOut) {
    const auto isNear = [](int x, int y, int reach) {
        return GetDistance(QPoint(x, y), QPoint(150, 100)) <= 40 + reach;
    };
    QImage cutOut = Scene(300, 200);
    // What lies outside a circle of radius 40 becomes 0, which also means an alpha of 0.
    for (int y = 0; y < 200; ++y)
        for (int x = 0; x < 300; ++x)
            if (!isNear(x, y, 0)) cutOut.setPixel(x, y, 0);
    // Row 0 needs no special start here, since rows without a `draw` are skipped.
    for (int row = 0; row < std::ssize(ContourEnhancements()); ++row) {
        if (!ContourEnhancements()[row].draw) continue;
        const QImage drawn = Contour(cutOut, {.enhance = row, .Amplitude = 10});
        int far = 0;
        // Counts visible pixels more than 60 from the middle: the radius of 40 plus twice the
        // amplitude of 10.
        for (int y = 0; y < 200; ++y)
            for (int x = 0; x < 300; ++x) far += qAlpha(drawn.pixel(x, y)) > 0 && !isNear(x, y, 20);
        EXPECT_EQ(far, 0) << ContourEnhancements()[row].label.toStdString();
    }
}

TEST(ContourFilter, EachEnhancementDoesWhatItIsCalled) {
    const QImage dot = Dot(), places = PlacesAroundADot(), bar = Bar();
    // Eight stripes of 14 columns, white first, so the odd ones are black.
    const QImage stripes = Painted(112, 112, [](int x, int) { return Grey(x / 14 % 2 ? 0 : 255); });
    const auto isUnderWater = [](const QImage& p) {
        return MeanOf(p, [](QRgb c) { return qBlue(c) > qRed(c) + 5; }) > 0.95;
    };
    ExpectPromises(
        ContourEnhancements(), &ContourFilter::enhance, {.Amplitude = 20},
        {
            {u"小水珠", "one clearly lighter drop beside the contour", dot,
             [&](auto& p) {
                 // The drop must lie off the dot, and the mean over its box must be 15 levels
                 // above the grey of 120.
                 const Difference drop(p, dot);
                 return drop.count > 100 && drop.box.width() < 30 &&
                        (drop.box.center() - QPoint(60, 60)).manhattanLength() > 4 &&
                        MeanOf(p, LevelOf, drop.box) > 135;
             }},
            {u"水中光影", "all lies in blue water, with the fine rings of a glare", dot,
             [&](auto& p) { return isUnderWater(p) && Peaks(GreensOf(p.copy(20, 64, 80, 30)), 6) > 60; }},
            {u"水中光影", "sparkles reach from the light into the dark", stripes,
             [&](auto& p) {
                 // Columns 42 to 55 are stripe 3, a black one, so levels above 110 there must have
                 // come in with the effect.
                 return isUnderWater(p) &&
                        MeanOf(p, [](QRgb c) { return LevelOf(c) > 110; }, {42, 0, 14, 112}) > 0.02;
             }},
            {u"水中变形", "ripples move pixels up and down, never sideways", Places(),
             [](auto& p) {
                 return Peaks(Along(p, {30, 0}, {30, 100}, LineOf), 3) > 5 &&
                        Spread(Along(p, {30, 0}, {30, 100}, ColumnOf)) == 0;
             }},
            {u"粗糙木刻", "hard bands: a light one along a rising edge, a dark one along a falling edge", bar,
             [](auto& p) {
                 // The samples lie 16 pixels to either side of the edges at 40 and 80, within the
                 // amplitude of 20. Beside the rising edge 110 and 190 must both go up, to over
                 // 160 and 225; beside the falling edge 190 and 110 must both go down, to under
                 // 150 and 60.
                 return Across(p, 24) > 160 && Across(p, 56) > 225 && Across(p, 64) < 150 &&
                        Across(p, 96) < 60;
             }},
            {u"轮廓反光球面", "the same light and shade, fading softly", bar,
             [](auto& p) {
                 // The slope is measured up to column 38, short of the edge at 40, whose own step
                 // of 80 levels would hide whether the light fades softly.
                 return Across(p, 36) > 135 && Across(p, 84) < 95 &&
                        Steepest(Along(p, {10, 55}, {38, 55})) < 8;
             }},
            {u"曲面反衬", "the two sides of an edge show each other, and run together", bar,
             [](auto& p) {
                 // Both boxes lie outside the bar, where the grey was 110, so brightness there
                 // comes from across the edge. Levels from 120 to 180 occur nowhere in `Bar`, so
                 // finding them shows that the two sides blend.
                 return MeanOf(p, LevelOf, {82, 20, 6, 80}) > 160 &&
                        MeanOf(p, LevelOf, {26, 20, 10, 80}) > 115 &&
                        MeanOf(p, [](QRgb c) { return IsNear(LevelOf(c), 150, 30); }) > 0.005;
             }},
            {u"方形反衬", "a faint light square", dot,
             [](auto& p) {
                 // The grey may be 2 to 18 levels lighter. The corner at (-15, 15) is about 21
                 // pixels away and still lit, while 25 to the side is not.
                 return IsNear(Shade(p, 5, 5), -10, 8) && Shade(p, -15, 15) < 0 && Shade(p, 25, 0) == 0;
             }},
            {u"揪起", "colours are drawn in from farther out, the more the nearer to the middle", places,
             [](auto& p) {
                 // The place 3 to the right must have a red near 158, the colour from 5 to the
                 // right. At (6, 6) the pull has ended and the place shows itself.
                 return Shows(p, {3, 0}, {5, 0}) && Shows(p, {-3, 0}, {-6, 0}) && Shows(p, {6, 6}, {6, 6});
             }},
            {u"卷起", "the middle is turned, the rim is not", places,
             [](auto& p) {
                 // Distances from the dot stay near 3 while the direction changes, so this is a
                 // turn and not a pull.
                 return Shows(p, {3, 0}, {1, 3}) && Shows(p, {0, 3}, {-3, 2}) && Shows(p, {-6, -6}, {-6, -6});
             }},
            {u"外凸", "each side shows the opposite rim", places,
             [](auto& p) {
                 // The signs flip, which sets this apart from the next effect, where they stay.
                 return Shows(p, {3, 3}, {-7, -7}) && Shows(p, {-3, -3}, {7, 7});
             }},
            {u"凹陷", "each side's own rim runs down to the middle", places,
             [](auto& p) {
                 return Shows(p, {3, 3}, {7, 7}, 0.6) && Shows(p, {6, 6}, {7, 7}) &&
                        Shows(p, {-3, -3}, {-7, -7});
             }},
            {u"褶皱", "the quarters are folded over the middle", places,
             [](auto& p) {
                 // The quarters move 5 pixels along both axes towards the middle and past it: 3
                 // becomes -2, and 6 becomes 1.
                 return Shows(p, {3, 3}, {-2, -2}) && Shows(p, {-3, 3}, {2, -2}) && Shows(p, {6, 6}, {1, 1});
             }},
            {u"菱纹", "each quarter shows what lies diagonally beyond it", places,
             [](auto& p) {
                 // The same 5 pixels, but outwards: 6 becomes 11, and -3 becomes -8.
                 return Shows(p, {6, 6}, {11, 11}) && Shows(p, {-3, 3}, {-8, 8});
             }},
            {u"平色", "a disc comes closer to the colour of its middle", places,
             [](auto& p) {
                 // A quarter of the way to the middle: 6 becomes 4.5. The margin of 0.6 is narrow
                 // enough to refuse an unchanged 6, and the margin of 0 asks for the exact colour
                 // beyond the disc.
                 return Shows(p, {6, 6}, {4.5, 4.5}, 0.6) && Shows(p, {-6, -6}, {-4.5, -4.5}, 0.6) &&
                        Shows(p, {9, 9}, {9, 9}, 0);
             }},
            {u"缝纹", "thin threads run far from the contour", places,
             [&](auto& p) {
                 // At least 20 columns wide but no more than 60 changed pixels, so a filled patch
                 // would fail.
                 const Difference seam(p, places);
                 return seam.box.width() >= 20 && seam.count <= 3 * 20;
             }},
        });
}

TEST(ContourFilter, EachCombinationDoesWhatItIsCalled) {
    const QImage places = Places();
    // How a straight line across the picture has come to run.
    const auto line = [](const QImage& p) { return Along(p, {0, 50}, {90, 50}, LineOf); };
    ExpectPromises(
        ContourCombinations(), &ContourFilter::combine, {.Amplitude = 16},
        {
            {u"轮廓阴影", "light and dark change places along a contour", Bar(),
             [](auto& p) {
                 // Columns 39 and 41 lie on either side of the edge at 40: the dark side must rise
                 // from 110 and the light side fall from 190. Columns 30 and 50 are 10 away and
                 // must be untouched.
                 return Across(p, 39) > 115 && Across(p, 41) < 160 && Across(p, 30) == 110 &&
                        Across(p, 50) == 190;
             }},
            {u"轮廓波浪纹", "low, regular waves", places,
             [&](auto& p) {
                 return IsNear(Peaks(line(p), 3), 9, 1) && Spread(line(p)) <= 6 && Steepest(line(p)) <= 2;
             }},
            {u"交汇为直纹", "columns and rows slip as wholes, each by chance", places,
             [&](auto& p) {
                 // A steepest step of 1 between source columns means that neighbours in a row are
                 // still neighbours, so the row slid as one piece. The curled threads below must
                 // break this.
                 return Peaks(line(p), 4) > 15 && Steepest(Along(p, {0, 50}, {70, 50}, ColumnOf)) == 1 &&
                        Spread(line(p)) <= 12;
             }},
            {u"交汇为卷曲纹", "the same threads, curled by waves", places,
             [&](auto& p) {
                 return IsSharp(p) && Peaks(line(p), 4) > 15 &&
                        Steepest(Along(p, {0, 50}, {70, 50}, ColumnOf)) > 3;
             }},
        });
}

TEST(ContourFilter, EachDistortionDoesWhatItIsCalled) {
    const QImage places = Places();
    ExpectPromises(ContourDistortions(), &ContourFilter::distort, {.DistortStrength = 40},
                   {{u"漩涡变形", "the middle turns, the rim stays", places, IsSwirled},
                    {u"径向缩放", "a blur away from the middle", places, IsBlurredAlongTheRays},
                    {u"径向旋转", "a blur around the middle", places, IsBlurredAlongTheCircles}});
    for (int distort = 2; distort < std::ssize(ContourDistortions()); ++distort) {
        // How far the result is from the undistorted picture, measured in red.
        const auto change = [&](int strength) {
            return Distance(Contour(places, {.distort = distort, .DistortStrength = strength}), places, qRed);
        };
        // Three times the strength must change clearly more, not just a little.
        EXPECT_GT(change(60), 1.5 * change(20)) << distort;
    }
    constexpr int kRotate = 4;
    const auto turned = [&](int strength) {
        return Distance(Contour(places, {.distort = kRotate, .DistortStrength = strength}), places, qRed);
    };
    // The turn must not fall back near the upper end; equal is enough.
    EXPECT_GE(turned(200), turned(180));
}

TEST(ContourFilter, EnhancementsDrawWithTheDistortedColours) {
    // Fisheye and swirl leave the contours outside their ellipse alone, so there are none.
    const QImage scene = Scene(140, 140);
    // A disc of radius 50 cut from the scene, with a flat grey around it.
    const QImage disc = Painted(140, 140, [&](int x, int y) {
        return GetDistance(QPoint(x, y), QPoint(70, 70)) < 50 ? scene.pixel(x, y) : Grey(100);
    });
    for (int distort = 1; distort < std::ssize(ContourDistortions()); ++distort) {
        const QImage distorted = Contour(disc, {.distort = distort, .DistortStrength = 60});
        // Distorting and enhancing in one render must equal, pixel for pixel, enhancing a picture
        // that was distorted beforehand. That fixes the order inside the renderer: distortion
        // first, and the contours taken from its result.
        for (int enhance = 1; enhance < std::ssize(ContourEnhancements()); ++enhance)
            EXPECT_TRUE(Contour(disc, {.enhance = enhance, .distort = distort, .DistortStrength = 60}) ==
                        Contour(distorted, {.enhance = enhance}))
                << ContourDistortions()[distort].label.toStdString() << ' '
                << ContourEnhancements()[enhance].label.toStdString();
    }
}

// What the page greys must be unread, and all else must be read.
TEST(ContourFilter, TheListsKnowWhichValuesAreRead) {
    using F = ContourFilter;
    using enum ContourEffect::Reads;
    const QImage scene = Scene(64, 48);
    for (const auto& [list, row] : {std::pair{&ContourLines(), &F::line},
                                    {&ContourEnhancements(), &F::enhance},
                                    {&ContourCombinations(), &F::combine},
                                    {&ContourDistortions(), &F::distort}}) {
        F filter{.mode = kMultiply, .DistortStrength = 150};
        // The filter's own member is the loop counter, so `filter` always names the row under
        // test, and `IsRead` can be asked about it directly.
        for (filter.*row = 1; filter.*row < std::ssize(*list); ++(filter.*row)) {
            const QImage plain = Contour(scene, filter);
            // Each value is swapped for another one, which has to differ from what `filter` holds,
            // or the picture could not change.
            for (const auto& [what, value, other] : {std::tuple{kChannel, &F::channel, 1},
                                                     {kAmplitude, &F::Amplitude, 16},
                                                     {kHigh, &F::HighRange, 20},
                                                     {kLow, &F::LowRange, 90}}) {
                F changed = filter;
                changed.*value = other;
                // Fails both ways: when a value said to be read changes nothing, and when one said
                // to be unread changes the picture.
                EXPECT_EQ(Contour(scene, changed) != plain, IsRead(filter, what))
                    << (*list)[filter.*row].label.toStdString() << ' ' << what;
            }
        }
    }
}

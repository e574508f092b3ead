/*
 * Checks the layer styles, that is shadows, glows, bevel, satin and overlays, by drawing them on
 * small pictures and reading the pixels back. A typical test pairs a picture with a selection and
 * a LayerStyles value, calls Styled, and compares single pixels, counts of pixels or the box of a
 * Difference with numbers that follow from the geometry. The helpers at the top supply shared
 * paper, test pictures and a set of styles with all effects switched on. Loops over the effects go
 * through pointers into the LayerStyles at hand. The last test holds EdgeDistance against a plain
 * search over all pixels.
 */
#include <cmath>
#include <set>

#include "core/layer/stroke_edge.h"
#include "core/pictures.h"
#include "core/select/edge_distance.h"
#include "core/style/style_fixture.h"

namespace {

const QImage& Paper() {
    // Built on the first call and shared from then on. A test that draws on it must take a copy
    // first, as `QImage line = Paper()` does.
    static const QImage paper = NewPicture(100, 100, kWhite);
    return paper;
}

QImage Mottled(int width, int height) {
    QImage picture = NewPicture(width, height);
    // A new generator for each call, so pictures do not depend on which tests ran before. Alpha
    // takes the values 0, 127 and 255, which brings empty, half-covered and opaque pixels side by
    // side.
    Random random;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture.setPixel(x, y, qRgba(random.Below(256), x, y, random.Below(3) * 255 / 2));
    return picture;
}

// The switch and the opacity of each effect.
std::vector<std::pair<bool*, int*>> Effects(LayerStyles& s) {
    // The pointers lead into the caller's `s`. They hold only while that object lives, and they do
    // not follow a copy of it.
    const auto of = [](auto& effect) { return std::pair(&effect.on, &effect.opacity); };
    // The order here numbers the effects from 0 to 8 for the test that switches them on one at a
    // time.
    return {of(s.dropShadow), of(s.innerShadow),  of(s.outerGlow),       of(s.innerGlow),     of(s.bevel),
            of(s.satin),      of(s.colorOverlay), of(s.gradientOverlay), of(s.patternOverlay)};
}

LayerStyles Everything() {
    LayerStyles styles;
    // The binding is const, but it holds pointers, so the switches in `styles` can still be set
    // through it.
    for (const auto& [on, opacity] : Effects(styles)) *on = true;
    // Noise and jitter give the tests of partial drawing and of the seed some random pixels to
    // compare.
    styles.dropShadow.noise = styles.innerShadow.noise = styles.outerGlow.noise = styles.innerGlow.jitter =
        100;
    styles.bevel.style = Bevel::Emboss;
    styles.bevel.antiAlias = true;
    styles.satin.outline = 4;
    styles.gradientOverlay.mode = 1;
    return styles;
}

// Black on nothing. Across the sides of the square its alpha falls by 64 a pixel, and is 128 on its
// outermost.
QImage SoftSquare() {
    QImage picture = NewPicture(100, 100);
    // Along y = 50 the columns 67 to 71 get 255, 192, 128, 64 and 0. At 67 the sum is 256 and has
    // to be clamped.
    for (int y = 0; y < 100; ++y)
        for (int x = 0; x < 100; ++x)
            picture.setPixel(
                x, y, qRgba(0, 0, 0, ClampToByte(128 + 64 * std::min({x - 30, 69 - x, y - 30, 69 - y}))));
    return picture;
}

Shadow HardShadow() {
    // Full black at full opacity makes the shadow countable by its exact colour.
    return {.on = true, .color = kBlack, .opacity = 255, .distance = 20, .decay = 1, .size = 0};
}

}  // namespace

TEST(DropShadow, LiesBesideTheSelectionWhereTheDialPoints) {
    const QImage result = Styled(Paper(), Selected({kSquare}), {.dropShadow = HardShadow()});
    const Difference shadow(result, Paper());
    // The shadow is a square of 42 by 42 pixels, one wider on each side than the selection. The
    // selection hides 27 by 27 of them, which leaves 1764 - 729 = 1035.
    EXPECT_EQ(shadow.count, 1035);
    // A distance of 20 along the diagonal is about 14 pixels each way. With the one pixel of
    // spread, the left side goes from 30 to 30 + 14 - 1 = 43 and the top from 30 to 30 - 14 - 1 =
    // 15.
    EXPECT_EQ(shadow.box, QRect(QPoint(43, 15), QPoint(84, 56)));
    EXPECT_EQ(std::ranges::count(PixelsOf(result), kBlack), 1035);

    LayerStyles right{.dropShadow = HardShadow()};
    right.dropShadow.angle = 90;
    right.dropShadow.decay = -1;
    const QImage wide = NewPicture(300, 100, kWhite);
    const QRect box = Difference(Styled(wide, Selected({{20, 20, 200, 50}}), right), wide).box;
    // At 90 degrees the shadow moves 20 to the right and not up or down. A decay of -1 spreads it
    // by one pixel as 1 does: 20 + 20 - 1 = 39.
    EXPECT_EQ(box, QRect(39, 19, 202, 52));
}

TEST(Styles, ShowAroundACutOutObject) {
    QImage cutOut = NewPicture(100, 100);
    for (int i = 0; i < 40 * 40; ++i) cutOut.setPixel(30 + i % 40, 30 + i / 40, kStyleRed);
    const CObjSelect selection = Selected({kSquare});
    // There is nothing beneath the shadow at (75, 25) for a mode to mix with, so both modes must
    // give the plain colour with the opacity as its alpha.
    for (const int mode : {0, 3}) {
        LayerStyles styles{.dropShadow = HardShadow()};
        styles.dropShadow.mode = mode;
        styles.dropShadow.color = qRgb(0, 0, 200);
        styles.dropShadow.opacity = 100;
        EXPECT_EQ(Styled(cutOut, selection, styles).pixel(75, 25), qRgba(0, 0, 200, 100));
    }
    EXPECT_EQ(Styled(cutOut, selection, {.outerGlow = {.on = true, .decay = 10}}).pixel(72, 50),
              qRgba(255, 0, 0, 128));
    EXPECT_EQ(qAlpha(Styled(cutOut, selection, {.bevel = {.on = true, .style = Bevel::Outer}}).pixel(71, 50)),
              255);
    // Nothing is painted inside the selection here, and satin still has to show.
    EXPECT_EQ(Styled(NewPicture(100, 100), selection, {.satin = {.on = true}}).pixel(50, 50),
              qRgba(255, 0, 0, 126));
}

TEST(Styles, LeaveNoSeamAlongASoftEdge) {
    const Shadow shadow{.on = true, .opacity = 255, .decay = 1, .size = 10};
    const Glow glow{.on = true, .opacity = 255, .decay = 1};
    // Five pixels across the right side, from the opaque inside at 67 to the empty outside at 71.
    const auto across = [](const LayerStyles& styles) {
        return PixelsOf(CopyRect(Styled(SoftSquare(), Selected({kSquare}), styles), {67, 50, 5, 1}));
    };
    // An effect that runs on beneath the soft edge leaves each pixel opaque, with 255 - alpha of
    // its red showing through the black. If it stopped at the selection, the pixels would be
    // partly transparent, a visible seam. `green` is the object's own colour, weighted by its
    // alpha.
    const auto reds = [](int green) {
        std::vector<QRgb> pixels;
        for (const int alpha : {255, 192, 128, 64, 0})
            pixels.push_back(qRgb(255 - alpha, green * alpha / 255, 0));
        return pixels;
    };
    EXPECT_EQ(across({.dropShadow = shadow}), reds(0));
    EXPECT_EQ(across({.outerGlow = glow}), reds(0));
    for (const QRgb pixel : across({.bevel = {.on = true, .style = Bevel::Outer, .size = 10}}))
        EXPECT_EQ(qAlpha(pixel), 255);

    // The glow lies over the shadow there too, and an overlay colours neither.
    LayerStyles all{.dropShadow = shadow, .outerGlow = glow, .colorOverlay = {true, 0, qRgb(0, 255, 0), 100}};
    // White would show in all channels if the shadow lay over the glow. The overlay turns the
    // object green, so the expected pixels blend pure green into the red of the glow.
    all.dropShadow.color = kWhite;
    EXPECT_EQ(across(all), reds(255));

    // Around an empty shape the glow stays outside.
    EXPECT_EQ(Styled(NewPicture(100, 100), Selected({kSquare}), {.outerGlow = glow}).pixel(50, 50), 0);
}

TEST(Styles, AndLinesAroundCoverWhatASmoothEdgeLeavesFree) {
    struct Case {
        int edge, feather, seen;
    };
    // On white, two edges of letters and two feathers.
    for (const auto& [edge, feather, seen] :
         {Case{200, 0, 33}, {230, 0, 153}, {255, 3, 255}, {255, 5, 255}}) {
        // Only the outermost ring of the square keeps the value `edge`; adding the inner 38 by 38
        // pixels makes the rest full.
        CObjSelect selection = Selected({kSquare});
        selection.Fill(edge);
        selection.SelectRect(kSquare.adjusted(1, 1, -1, -1), Combine::Add, kAnywhere);
        EXPECT_TRUE(selection.Feather(feather));
        QImage line = Paper();
        StrokeEdge(line, selection, {.place = EdgeStroke::Outside});
        const Shadow shadow{.on = true, .color = kBlack, .opacity = 255, .decay = 1, .size = 10};
        const Glow glow{.on = true, .opacity = 255, .color = kBlack, .decay = 1};
        // The stroked line, the shadow and the glow must all leave the same grey at (69, 50), on
        // the outermost column. The fuller the edge there, the less of them shows: 200 leaves 33,
        // while 230 leaves 153.
        for (const QImage& picture : {line, Styled(Paper(), selection, {.dropShadow = shadow}),
                                      Styled(Paper(), selection, {.outerGlow = glow})})
            EXPECT_EQ(picture.pixel(69, 50), qRgb(seen, seen, seen)) << edge << ' ' << feather;
    }
}

TEST(Styles, ColourASmoothEdgeWhollyAndKeepItSmooth) {
    // Each case colours the object in the same red by another effect, so one check serves them
    // all: alpha stays as it was, and the black beneath is gone wherever there is any alpha.
    const LayerStyles cases[] = {
        {.colorOverlay = {true, 0, kStyleRed, 100}},
        {.gradientOverlay = {.on = true, .baseColor = kStyleRed, .baseOpacity = 100, .opacity = 100}},
        {.patternOverlay = {.on = true, .opacity = 100}, .pattern = NewPicture(4, 4, kStyleRed)},
        {.satin = {.on = true, .backColor = kStyleRed, .opacity = 100}},
        {.bevel = {.on = true, .shadowColor = kStyleRed, .centreLight = 0, .antiAlias = true}}};
    const std::vector<QRgb> before = PixelsOf(SoftSquare());
    for (const LayerStyles& styles : cases) {
        const std::vector<QRgb> after = PixelsOf(Styled(SoftSquare(), Selected({kSquare}), styles));
        for (size_t i = 0; i < after.size(); ++i) {
            // The difference of the addresses is the index of the case in the failure message. It
            // works because `styles` refers into the array and is not a copy.
            ASSERT_EQ(qAlpha(after[i]), qAlpha(before[i])) << &styles - cases;
            ASSERT_TRUE(qAlpha(after[i]) == 0 || qRed(after[i]) > 250) << &styles - cases;
        }
    }
}

TEST(Styles, KeepTheirStrengthWhenACompactShapeHasAFlaw) {
    const LayerStyles cases[] = {{.dropShadow = {.on = true, .opacity = 255, .distance = 10}},
                                 {.outerGlow = {.on = true, .opacity = 255, .decay = 100}},
                                 {.innerGlow = {.on = true, .opacity = 255, .decay = 100}}};
    for (const LayerStyles& styles : cases)
        for (const QRect& box : {QRect(30, 30, 140, 140), QRect(20, 45, 160, 110)}) {
            // Adds up how much green the effect takes from white paper, as one number for its
            // strength. The flaw is cut out of the ellipse before the effect is drawn.
            const auto strengthWithout = [&](const QRect& flaw) {
                CObjSelect selection;
                selection.SelectEllipse(box, Combine::New, kAnywhere);
                selection.SelectRect(flaw, Combine::Subtract, kAnywhere);
                double sum = 0;
                for (const int green : GreensOf(Styled(NewPicture(200, 200, kWhite), selection, styles)))
                    sum += 255 - green;
                return sum;
            };
            // This flaw lies in the corner of the picture, outside both ellipses, so it cuts
            // nothing and gives the strength of the whole shape.
            const double whole = strengthWithout({0, 0, 2, 2});
            EXPECT_NEAR(strengthWithout({120, 90, 1, 1}) / whole, 1, 0.01);
            EXPECT_NEAR(strengthWithout({100, 100, 2, 2}) / whole, 1, 0.02);
            // Both boxes have their middle at x = 100, so this notch, 4 wide and 8 deep, cuts into
            // the very top of the ellipse. It changes the outline, hence the wider tolerance.
            EXPECT_NEAR(strengthWithout({98, box.top(), 4, 8}) / whole, 1, 0.1) << &styles - cases;
        }
}

TEST(Styles, OpacityZeroChangesNoByteAndAnyOtherDoes) {
    const QImage picture = Mottled(100, 100);
    CObjSelect feathered = Selected({kSquare});
    ASSERT_TRUE(feathered.Feather(8).Ok());
    // One selection has soft sides, the other consists of two separate parts.
    for (const CObjSelect& selection : {feathered, Selected({{5, 5, 30, 20}, {50, 50, 20, 30}})})
        for (int effect = 0; effect < 9; ++effect)
            for (const int mode : {0, 3}) {
                LayerStyles styles = Everything();
                styles.outerGlow.centred = mode == 0;
                styles.dropShadow.mode = styles.satin.mode = styles.patternOverlay.mode = mode;
                // Fetched anew in each round because the pointers must lead into this round's
                // `styles`. Through them one effect stays on, and later its opacity goes to 0.
                const auto effects = Effects(styles);
                for (int i = 0; i < 9; ++i) *effects[i].first = i == effect;
                EXPECT_NE(Styled(picture, selection, styles), picture) << effect;
                *effects[effect].second = 0;
                // The comparison takes in the half-covered and empty pixels of the mottled picture
                // too, so blending with a weight of 0 must not round them.
                EXPECT_EQ(Styled(picture, selection, styles), picture) << effect;
            }
}

TEST(Styles, APartLooksAsInTheWholeAndNoiseRepeats) {
    const QImage picture = Mottled(200, 160);
    // Starts above the picture, so the effects also have to cope with a selection that is cut off.
    const CObjSelect selection = Selected({{60, -10, 70, 80}});
    LayerStyles styles = Everything();
    const QImage whole = Styled(picture, selection, styles);
    const QRect part = StyledBox(selection, styles) & picture.rect();
    EXPECT_TRUE(part.contains(Difference(whole, picture).box));
    // Drawing only `part` must give the same pixels as cutting it from the whole. Noise therefore
    // has to depend on the place in the picture and not on where the drawing began.
    EXPECT_EQ(ApplyLayerStyles(picture, selection, styles, part), CopyRect(whole, part));
    ++styles.seed;
    EXPECT_NE(Styled(picture, selection, styles), whole);
}

TEST(Styles, TinyAndDistantSelectionsAreHarmless) {
    for (const QRect& rect : {QRect(5, 5, 1, 1), QRect(5, 5, 2, 2), QRect(0, 0, 1, 30), QRect(97, 97, 9, 9),
                              QRect(900, 900, 20, 20), QRect(-900, 10, 20, 20)})
        for (const int extreme : {0, 1, 2}) {
            CObjSelect selection;
            selection.CreateBlank(rect);
            selection.Fill(255);
            // The single pixel is left without Finish; the 2 by 2 square, with 4 pixels, is the
            // smallest that gets it.
            if (rect.width() * rect.height() > 3) selection.Finish();
            LayerStyles styles = Everything();
            // The three rounds give bevel sizes of 0, 125 and 250, other sizes of 0, 100 and 200,
            // and a gradient centre at 100, 50 and 0.
            styles.bevel.size = extreme * 125;
            styles.bevel.textured = true;
            styles.pattern = GrayRamp();
            styles.patternOverlay.scale = styles.outerGlow.size = styles.satin.distance = extreme * 100;
            styles.gradientOverlay.shape = extreme;
            styles.gradientOverlay.centreX = styles.gradientOverlay.centreY = 100 - extreme * 50;
            const Difference changed(Styled(Paper(), selection, styles), Paper());
            // Something changes exactly when the selection touches the paper. The last two
            // rectangles lie wholly off it, and no effect may reach in from there.
            EXPECT_EQ(changed.count > 0, rect.intersects(Paper().rect()));
        }
}

TEST(InnerGlow, RisesFromTheEdgeOrFallsFromIt) {
    const auto greens = [](const Glow& glow) {
        return GreensOf(
            CopyRect(Styled(Paper(), Selected({{30, 30, 41, 41}}), {.innerGlow = glow}), {30, 50, 21, 1}));
    };
    std::vector<int> rising = {255, 230, 204, 179, 153}, falling = {127, 153, 179, 204, 230};
    // The ramp takes the first five columns. The rest, up to the middle column of the 41 wide
    // square, stays at half strength, 127, or at bare paper, 255.
    rising.resize(21, 127);
    falling.resize(21, 255);
    EXPECT_EQ(greens({.on = true}), rising);
    EXPECT_EQ(greens({.on = true, .centred = false}), falling);

    // However short its way is, it doesn't fill everything.
    for (const int decay : {0, 1, 10}) {
        const std::vector<int> narrow = greens({.on = true, .decay = decay, .centred = false});
        // Of 21 columns only the outermost may glow, even with a decay of 0.
        EXPECT_EQ(std::ranges::count(narrow, 255), 20) << decay;
    }

    Glow shaped{.on = true};
    shaped.contour.table.fill(55);
    // A table with the same entry throughout removes the ramp, so edge and middle come out alike.
    EXPECT_EQ(greens(shaped), std::vector(21, 55));
    // From black at the edge to white in the middle.
    const std::vector<int> graded = greens({.on = true, .opacity = 255, .useGradient = true, .decay = 0});
    EXPECT_TRUE(std::ranges::is_sorted(graded));
    EXPECT_LT(graded.front(), 3);
    EXPECT_GT(graded.back(), 252);
}

TEST(Glows, JitterOnlyWhereTheyGlow) {
    const QImage paper = NewPicture(100, 100, qRgb(120, 120, 120));
    const Glow glow{.on = true, .opacity = 255, .decay = 20, .size = 20, .jitter = 200, .centred = false};
    const QImage inside = Styled(paper, Selected({kSquare}), {.innerGlow = glow});
    // The glow has faded before it gets here, and jitter must not bring stray pixels back.
    EXPECT_EQ(CopyRect(inside, {40, 40, 20, 20}), CopyRect(paper, {40, 40, 20, 20}));
    std::set<int> greens;
    // Along a straight side, away from the corners, a glow without jitter would have one value, so
    // the variety comes from jitter alone.
    for (int y = 35; y < 65; ++y) greens.insert(qGreen(inside.pixel(30, y)));
    EXPECT_GT(greens.size(), 5u);
}

TEST(InnerShadow, LiesAlongTheSidesThatFaceAwayFromItsOffsetWithoutHoles) {
    const QImage paper = NewPicture(500, 400, kWhite);
    LayerStyles styles;
    styles.innerShadow.on = true;
    const QRect box(50, 50, 400, 300);
    const QImage result = Styled(paper, Selected({box}), styles);
    EXPECT_TRUE(box.contains(Difference(result, paper).box));
    EXPECT_EQ(qGreen(result.pixel(445, 200)), 105);
    // The band along the top has to be dark over 13 rows and 365 columns. A single light pixel in
    // it fails the test.
    for (int x = 55; x < 420; ++x)
        for (int y = 50; y < 63; ++y) ASSERT_LT(qGreen(result.pixel(x, y)), 200) << x << ' ' << y;
}

TEST(InnerShadow, LeavesTheOtherSidesAsTheyAre) {
    const QImage paper = NewPicture(500, 400, kWhite);
    const QRect box(50, 50, 400, 300);
    LayerStyles styles;
    styles.innerShadow.on = true;
    CObjSelect soft = Selected({box});
    ASSERT_TRUE(soft.Feather(20).Ok());
    for (const CObjSelect& selection : {Selected({box}), soft}) {
        const QImage result = Styled(paper, selection, styles);
        // Walks 100 pixels inwards from the left side and from the bottom, whose last row is 349.
        // The default angle shades the top and the right, so none of these may change, not even
        // with a feathered selection.
        for (int i = 0; i < 100; ++i) {
            ASSERT_EQ(result.pixel(50 + i, 250), kWhite) << i;
            ASSERT_EQ(result.pixel(150, 349 - i), kWhite) << i;
        }
    }
    // Ten degrees off straight up, the offset has a small sideways part, which must not shade
    // either side.
    styles.innerShadow.angle = 350;  // along the left and the right side
    const QImage above = Styled(paper, Selected({box}), styles);
    EXPECT_EQ(qGreen(above.pixel(250, 50)), 105);
    EXPECT_EQ(std::pair(above.pixel(50, 250), above.pixel(449, 250)), std::pair(kWhite, kWhite));
}

TEST(InnerShadow, ReachesTheFarSideOfALongBox) {
    LayerStyles styles;
    styles.innerShadow = {.on = true, .color = kBlack, .opacity = 255, .distance = 5, .size = 100};
    const QImage banner = NewPicture(1900, 60, kWhite);
    // The selection fills the picture, and the sample is its last column, 1899 pixels from the
    // left.
    EXPECT_EQ(Styled(banner, Selected({banner.rect()}), styles).pixel(1899, 30), kBlack);
}

TEST(InnerShadow, LosesNoSideInOddSizesAndNoStrokeOfASmallCaption) {
    const QImage paper = NewPicture(100, 100, kWhite);
    for (const int distance : {1, 2, 5})
        for (const QSize size : {QSize(60, 40), QSize(61, 40), QSize(60, 41), QSize(61, 41)})
            for (const int angle : {45, 225}) {
                const QRect box({20, 20}, size);
                const QImage result =
                    Styled(paper, Selected({box}),
                           {.innerShadow = {.on = true, .angle = angle, .distance = distance, .size = 100}});
                const auto isShaded = [&](int x, int y) { return result.pixel(x, y) != kWhite; };
                // Takes one pixel in the outermost row or column of each side. At 45 degrees the
                // top and the right must be shaded and the other two not; 225 degrees swaps them.
                // Odd sizes are included because halving them could lose a side.
                const std::vector<bool> upperRight{isShaded(50, box.top()), isShaded(box.right(), 40)},
                    lowerLeft{isShaded(50, box.bottom()), isShaded(box.left(), 40)};
                EXPECT_EQ(upperRight, std::vector(2, angle == 45)) << distance << ' ' << box.height();
                EXPECT_EQ(lowerLeft, std::vector(2, angle == 225)) << distance << ' ' << box.height();
            }

    const std::vector<QRect> strokes{{20, 20, 40, 1}, {20, 22, 40, 1}, {20, 26, 40, 2}, {20, 29, 40, 1}};
    for (const int angle : {45, 135, 225, 315}) {
        const QImage result =
            Styled(paper, Selected(strokes),
                   {.innerShadow = {.on = true, .angle = angle, .distance = 5, .decay = 1, .size = 100}});
        // The strokes have 1 + 1 + 2 + 1 = 5 rows of 40 pixels. All of them must change at each
        // angle, and nothing in the gaps between.
        EXPECT_EQ(Difference(result, paper).count, 5 * 40) << angle;
    }
}

TEST(OuterGlow, SurroundsEveryStrokeEvenlyAndLeavesTheShadowBeneathIt) {
    const QImage paper = NewPicture(400, 100, kWhite);
    const CObjSelect strokes = Selected({{30, 30, 8, 40}, {196, 30, 8, 40}, {362, 30, 8, 40}});
    LayerStyles styles{.outerGlow = {.on = true, .decay = 100, .range = 100}};
    const QImage result = Styled(paper, strokes, styles);
    // The strokes stand 166 pixels apart, and each cut-out begins 20 to the left of its stroke, so
    // the pixels must match exactly. The third is also compared turned about, which shows that the
    // glow is the same on opposite sides.
    EXPECT_EQ(CopyRect(result, {10, 10, 48, 80}), CopyRect(result, {176, 10, 48, 80}));
    EXPECT_EQ(CopyRect(result, {10, 10, 48, 80}), CopyRect(result, {342, 10, 48, 80}).mirrored(true, true));
    // The glow reaches 9 pixels out: 30 - 9 = 21 on the left and 369 + 9 = 378 on the right.
    EXPECT_EQ(Difference(result, paper).box, QRect(21, 21, 358, 58));
    EXPECT_EQ(result.pixel(120, 50), kWhite);

    styles.dropShadow = HardShadow();
    // The glow ends at x = 46, 9 pixels past the first stroke, and the shadow covers 43 to 52. It
    // must still take away all the green there, so the glow may not replace it.
    EXPECT_EQ(qGreen(Styled(paper, strokes, styles).pixel(46, 40)), 0);
}

TEST(OuterGlow, DrawsNoStreakOnTheDiagonalsOfADisc) {
    CObjSelect disc;
    disc.SelectEllipse({50, 50, 101, 101}, Combine::New, kAnywhere);
    const QImage result =
        Styled(NewPicture(200, 200), disc, {.outerGlow = {.on = true, .opacity = 255, .size = 20}});
    const auto alphaAt = [&](int x, int y) { return qAlpha(result.pixel(x, y)); };
    // The three points lie about equally far from the centre (100, 100), at 62.2 and 62.5 pixels.
    // The one on the diagonal may therefore not stand out from its two neighbours.
    EXPECT_NEAR(alphaAt(144, 144), (alphaAt(140, 148) + alphaAt(148, 140)) / 2, 10);
}

TEST(Bevel, KeepsToItsRim) {
    const QImage paper = NewPicture(300, 100, kWhite);
    const std::vector<QRect> shapes[] = {
        {kSquare}, {{50, 25, 200, 50}}, {{20, 10, 30, 30}, {200, 55, 30, 30}}};
    for (const std::vector<QRect>& rects : shapes) {
        const CObjSelect selection = Selected(rects);
        const QImage outer =
            Styled(paper, selection, {.bevel = {.on = true, .style = Bevel::Outer, .size = 10}});
        for (const QRect& rect : rects) {
            // Cuts out 9 pixels more on each side. The rim of 5 pixels then begins at 9 - 5 = 4
            // and adds 10 to the width and the height.
            const QRect around = rect + (QMargins() + 9);
            EXPECT_EQ(Difference(CopyRect(outer, around), CopyRect(paper, around)).box,
                      QRect(4, 4, rect.width() + 10, rect.height() + 10));
        }
        const QImage inner = Styled(paper, selection, {.bevel = {.on = true, .size = 10, .antiAlias = true}});
        const Difference changed(inner, paper);
        EXPECT_EQ(changed.box, selection.GetRect());
        // Taking the first rectangle for all is enough, as those of one shape are equally large.
        // The inner bevel has to change each pixel of them.
        EXPECT_EQ(changed.count, std::ssize(rects) * rects[0].width() * rects[0].height());
    }
}

TEST(Bevel, IsBrighterTowardsTheLight) {
    const QPoint left(30, 50), top(50, 30), right(69, 50), bottom(50, 69);
    const struct {
        // A place in a unit square with y growing downwards. {0.75, 0.25} is to the upper right,
        // so the top and the right side must be the brighter ones.
        QPointF light;
        QPoint lit, shaded;
    } cases[] = {{{0.75, 0.25}, top, bottom}, {{0.75, 0.25}, right, left}, {{0.25, 1}, bottom, top},
                 {{0, 0.75}, left, right},    {{0.25, 0.25}, left, right}, {{0.25, 0.25}, top, bottom},
                 {{0.25, 0.75}, left, right}, {{0.25, 0.75}, bottom, top}};
    for (const auto& c : cases) {
        const QImage result =
            Styled(Paper(), Selected({kSquare}), {.bevel = {.on = true, .size = 16, .light = c.light}});
        EXPECT_GT(qGray(result.pixel(c.lit)) - qGray(result.pixel(c.shaded)), 30) << &c - cases;
    }
}

TEST(Bevel, AntiAliasingTakesTheStairsAndLeavesANarrowSlope) {
    const auto with = [](const CObjSelect& selection, bool antiAlias) {
        return Styled(NewPicture(100, 100), selection,
                      {.bevel = {.on = true, .style = Bevel::Outer, .size = 4, .antiAlias = antiAlias}});
    };
    // A column across the straight top side at y = 30. There are no stairs here, so smoothing must
    // leave the slope as it is.
    const QRect side(50, 25, 1, 10);
    EXPECT_EQ(CopyRect(with(Selected({kSquare}), true), side),
              CopyRect(with(Selected({kSquare}), false), side));

    // Along an edge that falls by one pixel in ten, the rim fades where it would end at once.
    CObjSelect slanted;
    ASSERT_TRUE(
        slanted.SelectPolygon({{10, 30}, {90, 38}, {90, 70}, {10, 70}}, Combine::New, kAnywhere).Ok());
    // Finds the greatest jump in alpha between neighbours on row 29, just above the slanted edge.
    // The edge moves away from this row towards the right, so the rim runs out along it.
    const auto steepest = [&](bool antiAlias) {
        const QImage result = with(slanted, antiAlias);
        int most = 0;
        for (int x = 20; x < 80; ++x)
            most = std::max(most, std::abs(qAlpha(result.pixel(x, 29)) - qAlpha(result.pixel(x + 1, 29))));
        return most;
    };
    EXPECT_LT(steepest(true), steepest(false) * 2 / 3);
}

TEST(Bevel, ItsModesSetInWithoutAnEdge) {
    // Each of the three cases gives one mode a part of its own: the highlight and the slope's
    // shadow over black, and the shadow on the flat face over white.
    const Bevel highlight{
        .size = 2, .baseColor = qRgb(200, 200, 200), .highlightMode = 3, .centreLight = 160};
    const Bevel slopeShadow{.size = 100, .baseColor = qRgb(110, 110, 110), .shadowMode = 3};
    const Bevel faceShadow{.size = 2, .baseColor = qRgb(3, 3, 3), .shadowMode = 9, .centreLight = 10};
    const std::pair<QRgb, Bevel> cases[] = {{kBlack, highlight}, {kBlack, slopeShadow}, {kWhite, faceShadow}};
    for (const auto& [under, bevel] : cases) {
        LayerStyles styles{.bevel = bevel};
        styles.bevel.on = true;
        styles.bevel.highlightOpacity = styles.bevel.shadowOpacity = 255;
        const QImage paper = NewPicture(400, 100, under);
        const QImage result = Styled(paper, Selected({paper.rect()}), styles);
        // Neighbours on the middle row may differ by 10 at most. A mode that sets in all at once
        // would show as a step, which full opacity makes as large as it can be.
        for (int x = 5; x < 395; ++x)
            ASSERT_NEAR(qGreen(result.pixel(x, 50)), qGreen(result.pixel(x - 1, 50)), 10) << x;
    }
}

TEST(Satin, HasABandWhereTheCopiesDiffer) {
    LayerStyles styles{.satin = {.on = true, .opacity = 100, .distance = 50, .size = 0}};
    const QImage result = Styled(Paper(), Selected({kSquare}), styles);
    // With the copies 50 apart, the middle and a place near the left side get different colours.
    // At a distance of 0 the copies coincide, and the place near the side turns as red as the
    // middle.
    EXPECT_EQ(result.pixel(50, 50), qRgb(255, 1, 1));
    EXPECT_EQ(result.pixel(32, 50), qRgb(1, 255, 1));
    styles.satin.distance = 0;
    EXPECT_EQ(Styled(Paper(), Selected({kSquare}), styles).pixel(32, 50), qRgb(255, 1, 1));
}

TEST(Satin, StaysSoftWhenItsSizePassesThatOfACaption) {
    const QImage paper = NewPicture(200, 60, kWhite);
    // The caption is 180 by 20 pixels. The sizes 40 and 41 lie on either side of twice its height,
    // and 250 exceeds its width.
    for (const int size : {30, 40, 41, 250}) {
        const LayerStyles styles{.satin = {.on = true, .opacity = 100, .distance = 50, .size = size}};
        const QImage result = Styled(paper, Selected({{10, 20, 180, 20}}), styles);
        for (int x = 11; x < 190; ++x)
            ASSERT_NEAR(qGreen(result.pixel(x, 30)), qGreen(result.pixel(x - 1, 30)), 30) << size << ' ' << x;
    }
}

TEST(Satin, ItsOutlineIsAsFaintAsItsOpacity) {
    const QImage paper = NewPicture(100, 100, qRgb(150, 150, 150));
    for (const int mode : {0, 3, 9}) {
        LayerStyles styles{.satin = {.on = true, .mode = mode, .opacity = 10}};
        const std::vector<int> plain = GreensOf(Styled(paper, Selected({kSquare}), styles));
        styles.satin.outline = 10;
        const std::vector<int> outlined = GreensOf(Styled(paper, Selected({kSquare}), styles));
        int most = 0;
        for (size_t i = 0; i < plain.size(); ++i) most = std::max(most, std::abs(outlined[i] - plain[i]));
        // The outline must be visible, hence more than 2, but stay under 20, since it has to fade
        // along with the satin's opacity of 10.
        EXPECT_GT(most, 2) << mode;
        EXPECT_LT(most, 20) << mode;
    }
}

TEST(ColorOverlay, WeighsByOpacityAndMask) {
    // The mask takes effect from 128 upwards: 128 leaves the paper white, and 192, halfway to
    // full, gives about half the colour. In the last case mode 3 multiplies: 100 * 200 / 255 is
    // 78, and half the way there from 100 is 89. The alpha of 7 stays.
    const struct {
        QRgb under;
        int mask;
        ColorOverlay overlay;
        QRgb expected;
    } cases[] = {{kWhite, 255, {true, 0, kStyleRed, 100}, kStyleRed},
                 {kWhite, 255, {true, 0, kStyleRed, 50}, qRgb(255, 128, 128)},
                 {kWhite, 192, {true, 0, kStyleRed, 100}, qRgb(255, 127, 127)},
                 {kWhite, 128, {true, 0, kStyleRed, 100}, kWhite},
                 {qRgba(100, 100, 100, 7), 255, {true, 3, qRgb(200, 200, 200), 50}, qRgba(89, 89, 89, 7)}};
    for (const auto& c : cases) {
        CObjSelect selection = Selected({kSquare});
        selection.Fill(c.mask);
        EXPECT_EQ(Styled(NewPicture(100, 100, c.under), selection, {.colorOverlay = c.overlay}).pixel(50, 50),
                  c.expected);
    }
}

TEST(PatternOverlay, RepeatsUpright) {
    LayerStyles styles{.patternOverlay = {.on = true, .opacity = 100}, .pattern = NewPicture(64, 64)};
    // The first row is white, and below it the left half is red and the right half blue. The white
    // row tells top from bottom, the colours left from right.
    for (int i = 0; i < 64 * 64; ++i)
        styles.pattern.setPixel(i % 64, i / 64, i < 64 ? kWhite : i % 64 < 32 ? kStyleRed : qRgb(0, 0, 255));
    const auto letters = [&](int y, const std::vector<int>& columns) {
        const QImage result = Styled(NewPicture(200, 100, kBlack), Selected({{0, 0, 200, 100}}), styles);
        std::string seen;
        // Over black, full channels come out as 254, so that value and not 255 marks white and
        // red.
        for (const int x : columns)
            seen += qGreen(result.pixel(x, y)) == 254 ? 'w' : qRed(result.pixel(x, y)) == 254 ? 'r' : 'b';
        return seen;
    };
    // The colours change every 50 pixels, so the tile of 64 pixels is drawn 100 wide.
    EXPECT_EQ(letters(50, {25, 75, 125, 175}), "rbrb");
    EXPECT_EQ(letters(0, {25}) + letters(99, {25}), "wr");
    styles.patternOverlay.offsetX = 50;
    EXPECT_EQ(letters(50, {25, 75, 125, 175}), "brbr");
    styles.patternOverlay.scale = 50;
    // The tile is now 50 wide, and the offset, being a share of it, shrinks to 25 pixels. Red
    // therefore runs from 25 to 49.
    EXPECT_EQ(letters(70, {24, 25, 49, 50}), "brrb");
}

TEST(GradientOverlay, ShapesRunTheirWayAboutOneCentre) {
    LayerStyles styles{.gradientOverlay = {.on = true, .baseOpacity = 0, .opacity = 100, .centreY = 20}};
    const CObjSelect all = Selected({Paper().rect()});
    for (const int shape : {GradientOverlay::Box, GradientOverlay::Circle, GradientOverlay::Flower})
        for (const bool reverse : {false, true}) {
            styles.gradientOverlay.shape = shape;
            styles.gradientOverlay.reverse = reverse;
            const QImage result = Styled(Paper(), all, styles);
            // Compares the bottom row with a place just below the centre at row 20. The box gets
            // more green outwards, the circle and the flower less, and `reverse` turns each of
            // them round.
            const int outwards = qGreen(result.pixel(50, 99)) - qGreen(result.pixel(50, 24));
            EXPECT_GT((shape == GradientOverlay::Box) != reverse ? outwards : -outwards, 80) << shape;
        }
}

TEST(GradientOverlay, FillsTheCornersAndHeedsNoAlpha) {
    LayerStyles styles{.gradientOverlay = {.on = true, .baseOpacity = 0, .opacity = 100}};
    for (const int shape : {GradientOverlay::Circle, GradientOverlay::Flower})
        for (const int alpha : {255, 0}) {
            styles.gradientOverlay.shape = shape;
            // The corners are farthest from the centre and must take this first colour in full.
            // Its alpha of 0 may make no difference.
            styles.gradientOverlay.gradient.SetStartPeg(qRgba(255, 0, 0, alpha), 0);
            const QImage result = Styled(Paper(), Selected({Paper().rect()}), styles);
            for (const QPoint corner : {QPoint(0, 0), QPoint(99, 0), QPoint(0, 99), QPoint(99, 99)})
                EXPECT_EQ(result.pixel(corner), qRgb(255, 1, 1)) << shape << ' ' << alpha;
        }
}

TEST(GradientOverlay, ModesGoByTheirNames) {
    // The gradient counts by half here. Mode 3 takes the darker of 50 and 100, and half the way
    // there from 100 is 75. Mode 9 takes the lighter, which is the 100 already present.
    const auto with = [](int mode) {
        const GradientOverlay black{
            .on = true, .mode = mode, .baseColor = qRgb(50, 50, 50), .baseOpacity = 100};
        return GreensOf(Styled(NewPicture(100, 100, qRgb(100, 100, 100)), Selected({Paper().rect()}),
                               {.gradientOverlay = black}));
    };
    EXPECT_EQ(with(3), std::vector(10000, 75));   // 变暗
    EXPECT_EQ(with(9), std::vector(10000, 100));  // 变亮
    const std::vector<int> dissolved = with(1);
    // Mode 1 doesn't mix: a pixel gets either the new colour or keeps the old one. At half
    // strength about 5000 of the 10000 change, and the two counts must add up to all.
    EXPECT_NEAR(std::ranges::count(dissolved, 50), 5000, 250);
    EXPECT_EQ(std::ranges::count(dissolved, 50) + std::ranges::count(dissolved, 100), 10000);
}

TEST(EdgeDistance, IsTheShortestWayToTheOtherKind) {
    CObjSelect selection = Selected({{3, 4, 30, 9}, {20, 0, 7, 25}, {40, 18, 3, 3}});
    // Overlapping rectangles, a separate small square and an ellipse give straight, stepped and
    // rounded edges, with corners that point inwards as well as outwards.
    selection.SelectEllipse({0, 14, 17, 15}, Combine::Add, kAnywhere);
    const EdgeDistance distance(selection, 6);
    const QRect box = distance.Box();
    // Turns a running index into a pixel of the box, row by row.
    const auto at = [&](int i) { return box.topLeft() + QPoint(i % box.width(), i / box.width()); };
    const int count = box.width() * box.height();
    for (int i = 0; i < count; ++i) {
        const bool inside = selection.HitTest(at(i));
        // Stands for no pixel found yet. The loop compares each pixel with all others, so its cost
        // grows with the square of the box's area, and the shapes have to stay small.
        double shortest = 1e9;
        for (int j = 0; j < count; ++j)
            if (const QPoint way = at(j) - at(i); selection.HitTest(at(j)) != inside)
                shortest = std::min(shortest, std::hypot(way.x(), way.y()));
        // Inside, the distance counts from 0: a pixel next to the outside has shortest = 1 and
        // gets 0. Outside it is negative and begins at -1, so the sign tells the two kinds apart.
        ASSERT_NEAR(distance.At(at(i).x(), at(i).y()), inside ? shortest - 1 : -shortest, 1e-4) << i;
    }
}

/*
 * Checks the operations that lay colour, patterns, strokes, fades, pasted pictures, skin texture
 * and gradients into a layer, and those that copy or clear its selected part. Most tests draw a
 * picture a few pixels wide, pass it with a one-row mask to one operation and compare the result
 * pixel by pixel. Larger pictures serve for strokes, smooth gradients and dissolving, where ranges
 * or counts are checked. A rule shared by many expected values is that a mask works from 128
 * upwards: 128 has no effect, and 192 counts as half.
 */
#include <gtest/gtest.h>

#include <set>

#include "core/layer/cut_out.h"
#include "core/layer/fade.h"
#include "core/layer/gradient_layer.h"
#include "core/layer/pattern.h"
#include "core/layer/skin_texture.h"
#include "core/layer/stroke_edge.h"
#include "core/pictures.h"

namespace {

// The grey has 100 in its three channels, so expected values can be read as percentages of it.
constexpr QRgb kBlack = 0xff000000, kWhite = 0xffffffff, kYellow = 0xffffff00, kGrey = 0xff646464;
using Ints = std::vector<int>;
using Colors = std::vector<QRgb>;

// The origin places the mask within the picture and may be negative, while SetPixel counts from
// the mask's own left end.
CObjSelect MaskOf(const Ints& values, QPoint origin = {}) {
    CObjSelect selection;
    selection.CreateBlank(QRect(origin, QSize(static_cast<int>(values.size()), 1)));
    for (int x = 0; x < selection.GetWidth(); ++x) selection.SetPixel(x, 0, values[x]);
    return selection;
}

// The bounds are larger than the 40 × 40 picture of the stroke test, so a selection can run past
// the picture's lower end.
CObjSelect Selected(const QRect& rect) {
    CObjSelect selection;
    selection.SelectRect(rect, Combine::New, SelectionBounds({100, 100}));
    return selection;
}

Ints AlphasOf(const QImage& picture) {
    Ints alphas;
    for (const QRgb c : PixelsOf(picture)) alphas.push_back(qAlpha(c));
    return alphas;
}

TEST(LayRows, TintsAndPaintsByModeOpacityAndMask) {
    struct Case {
        Laying laying;
        QRgb under;
        int mask;
        QRgb wanted;
    };
    // Tint keeps the alpha that it finds: 40 stays 40, and a transparent pixel stays untouched. It
    // also takes the mask as yes or no, so 129 already gives the full tint. Paint adds alpha and
    // follows the mask by degrees: 192 gives (192 - 128) * 2 = 128.
    const Laying tint{Laying::Tint, Blend::Normal, 127}, paint{Laying::Paint, Blend::Normal, 255};
    const Laying multiply{Laying::Paint, Blend::Multiply, 255};
    for (const Case& c : std::vector<Case>{
             {tint, kBlack, 255, qRgb(127, 127, 0)},
             {tint, qRgba(9, 9, 9, 0), 255, qRgba(9, 9, 9, 0)},
             {tint, qRgba(0, 0, 0, 40), 255, qRgba(127, 127, 0, 40)},
             {tint, kBlack, 128, kBlack},
             {tint, kBlack, 129, qRgb(127, 127, 0)},
             {{Laying::Tint, Blend::Multiply, 127}, kGrey, 255, qRgb(100, 100, 51)},
             {paint, kBlack, 192, qRgb(128, 128, 0)},
             {paint, 0, 192, qRgba(255, 255, 0, 128)},
             {multiply, kGrey, 255, qRgb(100, 100, 0)},
             {multiply, 0, 255, kYellow},
         }) {
        QImage picture = PictureOf({c.under, c.under});
        // The mask starts one pixel left of the picture, so its 255 falls outside, the case's
        // value meets the first pixel, and the second pixel lies beyond the mask and must keep its
        // colour. An offset applied wrongly would show in either pixel.
        LayRows(picture, picture.rect(), MaskOf({255, c.mask}, {-1, 0}), c.laying, ColorRows(kYellow));
        EXPECT_EQ(PixelsOf(picture), (Colors{c.wanted, c.under})) << std::hex << c.under << ' ' << c.mask;
    }
}

TEST(Pattern, RepeatsFromTheBottomLeftWithGapsAndOffsets) {
    const QImage ten = GraysOf({0, 1, 2, 3, 4, 5, 6, 7, 8, 9});
    // Ten pixels of tile and three of gap repeat every 13, and the gaps stay transparent.
    const QImage gaps = TilePattern(ten, {.tile = {10, 1}, .gapX = 3}, {31, 1});
    for (int x = 0; x < 31; ++x) EXPECT_EQ(gaps.pixel(x, 0), x % 13 < 10 ? ten.pixel(x % 13, 0) : 0) << x;
    // The offset is a percentage of the tile: 50 of 10 pixels starts the row at 5.
    EXPECT_EQ(GreensOf(TilePattern(ten, {.tile = {10, 1}, .offsetX = 50}, {7, 1})),
              (Ints{5, 6, 7, 8, 9, 0, 1}));
    const QImage upright = GraysOf({1, 2, 3}, 3);
    // Tiles are stacked from the bottom, so the row left over at the top shows the last line of
    // the tile above.
    EXPECT_EQ(GreensOf(TilePattern(upright, {.tile = {1, 3}}, {1, 4})), (Ints{3, 1, 2, 3}));
    // The tile is scaled to six rows, 1 1 2 2 3 3, of which the lower five fit.
    EXPECT_EQ(GreensOf(TilePattern(upright, {.tile = {2, 6}}, {1, 5})), (Ints{1, 2, 2, 3, 3}));
    // Half pixels are dropped: 50.5 becomes 50 and 25.5 becomes 25.
    EXPECT_EQ(TileSize({101, 51}, 50), QSize(50, 25));
    // Ten per cent of 1 × 3 would round down to nothing. A tile of one pixel is left, and it takes
    // the middle grey.
    EXPECT_EQ(GreensOf(TilePattern(upright, {.tile = TileSize({1, 3}, 10)}, {2, 1})), (Ints{2, 2}));
}

TEST(CutOut, LeavesWhatTheClipboardDoesNotGet) {
    // A feather fades to 128 at its rim.
    QImage picture = PictureOf({kBlack, kGrey, kYellow, kYellow, kWhite});
    // The mask begins one pixel to the left, so black meets 255, grey 0, the first yellow 200 and
    // the second 128, while white is not covered.
    const CObjSelect selection = MaskOf({255, 255, 0, 200, 128}, {-1, 0});
    // Black is copied as 1, 1, 1, and 200 becomes an alpha of (200 - 128) * 2 = 144.
    EXPECT_EQ(PixelsOf(CopySelected(picture, selection)),
              (Colors{qRgb(1, 1, 1), 0, qRgba(255, 255, 0, 144), 0}));
    // Clearing takes away what copying took: the yellow keeps 255 - 144 = 111.
    ClearSelected(picture, selection);
    EXPECT_EQ(PixelsOf(picture), (Colors{0, kGrey, qRgba(255, 255, 0, 111), kYellow, kWhite}));
    // A selection that misses the picture gives a null image.
    EXPECT_TRUE(CopySelected(picture, MaskOf({255}, {9, 0})).isNull());
}

TEST(CutOut, MakesNoPixelMoreOpaqueThanItWas) {
    const QImage picture = PictureOf({0, qRgba(9, 9, 9, 100), qRgba(9, 9, 9, 100)});
    // The mask scales the alpha that is there: 179 stands for 102 of 255, which leaves 40 of 100.
    // A full mask leaves 100 as it was.
    EXPECT_EQ(PixelsOf(CopySelected(picture, MaskOf({255, 255, 179}, {0, 0}))),
              (Colors{qRgba(1, 1, 1, 0), qRgba(9, 9, 9, 100), qRgba(9, 9, 9, 40)}));
}

TEST(StrokeEdge, LiesInsideAcrossOrOutside) {
    for (const auto& [place, first] :
         {std::pair{EdgeStroke::Inside, 10}, {EdgeStroke::Centred, 8}, {EdgeStroke::Outside, 6}}) {
        QImage picture = NewPicture(40, 40);
        // The selection covers columns 10 to 29 and runs from row 10 past the bottom of the
        // picture. A stroke of 4 therefore starts at 10 inside, at 8 when centred and at 6
        // outside.
        StrokeEdge(picture, Selected({10, 10, 20, 60}), {.color = kYellow, .place = place, .width = 4});
        for (int i = 0; i < 20; ++i) {
            const QRgb wanted = i >= first && i < first + 4 ? kYellow : 0;
            // Row 39 is the picture's last but not the selection's, so the sides must pass through
            // it and no closing line may appear there.
            EXPECT_EQ(picture.pixel(i, 39), wanted) << place << ' ' << i;
            // The selection lies symmetrically, so column 39 - i mirrors column i and the right
            // side needs no numbers of its own.
            EXPECT_EQ(picture.pixel(39 - i, 39), wanted) << place << ' ' << i;
            EXPECT_EQ(picture.pixel(20, i), wanted) << place << ' ' << i;
        }
    }
}

TEST(Fade, RunsAlongTheDialInsideTheSelection) {
    const auto faded = [](int height, const CObjSelect& selection, int angle) {
        // Round brackets make four equal pixels; braces would make a list of the two values.
        QImage picture = PictureOf(Colors(4, qRgba(1, 2, 3, 240)), height);
        ApplyFade(picture, selection, angle, 100, 25);
        return AlphasOf(picture);
    };
    // The share kept falls from 100 to 25 per cent over four pixels, so 240 becomes 240, 180, 120
    // and 60. At angle 0 it falls upwards.
    EXPECT_EQ(faded(1, {}, 90), (Ints{240, 180, 120, 60}));
    EXPECT_EQ(faded(4, {}, 0), (Ints{60, 120, 180, 240}));
    // The fade spans the three selected pixels, not the picture: 240, 150 and 60. The last has
    // half a mask and stops midway between 240 and 60, at 150.
    EXPECT_EQ(faded(1, MaskOf({255, 255, 192}), 90), (Ints{240, 150, 150, 240}));
}

TEST(PasteIn, IsCentredOnTheSelectionAndThinsOut) {
    const auto pasted = [](const QImage& what, const PasteIn& how) {
        QImage picture = NewPicture(7, 1, kBlack);
        ApplyPasteIn(picture, MaskOf(Ints(5, 255), {1, 0}), what, how);
        return GreensOf(picture);
    };
    // The selection covers columns 1 to 5. Three pixels leave one free on either side, and of nine
    // pixels the middle five are seen.
    EXPECT_EQ(pasted(GraysOf({1, 2, 3}), {}), (Ints{0, 0, 1, 2, 3, 0, 0}));
    EXPECT_EQ(pasted(GraysOf({1, 2, 3, 4, 5, 6, 7, 8, 9}), {}), (Ints{0, 3, 4, 5, 6, 7, 0}));
    const QImage white = NewPicture(9, 9, kWhite);
    // 40 per cent of 255 is 102, and the strength drops along the angle towards the end of the
    // selection.
    EXPECT_EQ(pasted(white, {.falloff = PasteIn::AlongAngle, .opacity = 40}),
              (Ints{0, 102, 102, 102, 51, 0, 0}));
    // The falloff reaches zero 2.5 pixels from the middle: one pixel away keeps 60 per cent, 153,
    // and two pixels away 20 per cent, 51.
    EXPECT_EQ(pasted(white, {.falloff = PasteIn::FromMiddle, .width = 100}),
              (Ints{0, 51, 153, 255, 153, 51, 0}));
}

TEST(SkinTexture, LightensAndDarkensWithoutChangingTheColour) {
    QImage picture = PictureOf({qRgba(100, 60, 20, 9), qRgb(100, 60, 20), kGrey, qRgb(204, 102, 0)});
    // The two texture pixels repeat across the picture. As 128 is neutral, 64 halves a colour and
    // 192 makes it half as light again. The last pixel would reach 306 in red, so the factor is
    // cut to 255 / 204 and green becomes 127, which keeps the proportions. Alpha is left alone.
    ApplySkinTexture(picture, GraysOf({64, 192}), 100, 100);
    EXPECT_EQ(PixelsOf(picture),
              (Colors{qRgba(50, 30, 10, 9), qRgb(150, 90, 30), qRgb(50, 50, 50), qRgb(255, 127, 0)}));
}

GradientFill Flat(QRgb color, GradientFill::Family family) {
    GradientFill fill{.style = GradientFill::Rectangle, .family = family};
    fill.gradient.SetMethod(1);  // the start's colour all the way
    fill.gradient.SetStartPeg(color, 1);
    return fill;
}

TEST(GradientLayer, AChangeStaysInsideTheSelectionAndFollowsTheOpacity) {
    const struct {
        int opacity, alpha, blue;
    } cases[] = {{0, 255, 100}, {50, 255, 51}, {100, 255, 1}, {100, 128, 51}, {100, 0, 100}};
    for (const auto& c : cases) {
        QImage picture = PictureOf({kGrey, kGrey, 0});
        // The first pixel has a mask of 128 and stays grey, and the transparent third must not
        // gain colour. Multiplying by yellow lowers blue alone, and a colour of half alpha does as
        // much as half the opacity.
        ChangeToGradient(picture, MaskOf({128, 255, 255}), {20, 9},
                         Flat(qRgba(255, 255, 0, c.alpha), GradientFill::Change), Blend::Multiply, c.opacity);
        EXPECT_EQ(PixelsOf(picture), (Colors{kGrey, qRgb(100, 100, c.blue), 0})) << c.opacity << c.alpha;
    }
}

TEST(GradientLayer, ASmallOutlineGivesASmoothChangeAndKeepsItsSteps) {
    // The outline is enlarged twelvefold to 480 columns. A smooth gradient copied pixel by pixel
    // would show only about 40 colours, while blending the enlarged pixels would add colours
    // between the four steps.
    for (const auto& [steps, least, most] : {std::tuple{CGradient::kSmooth, 150u, 256u}, {4, 4u, 4u}}) {
        GradientFill fill{.style = GradientFill::Linear, .family = GradientFill::Change};
        fill.gradient.SetQuantization(steps);
        QImage picture = NewPicture(480, 4, kWhite);
        ChangeToGradient(picture, {}, {40, 4}, fill, Blend::Normal, 100);
        std::set<QRgb> colors;
        for (const QRgb pixel : PixelsOf(picture)) colors.insert(pixel);
        EXPECT_TRUE(colors.size() >= least && colors.size() <= most) << colors.size();
    }
}

TEST(GradientLayer, AHalfTransparentChangeHasNoRim) {
    GradientFill fill{.style = GradientFill::Circle, .family = GradientFill::Change};
    // Both ends have the same half-transparent black, so the result should be even, and a pixel
    // darker than the middle would betray a rim.
    fill.gradient.SetStartPeg(qRgba(0, 0, 0, 128), 0);
    fill.gradient.SetEndPeg(qRgba(0, 0, 0, 128), 0);
    QImage picture = NewPicture(480, 360, kWhite);
    ChangeToGradient(picture, {}, {40, 30}, fill, Blend::Normal, 100);
    const QRgb middle = picture.pixel(240, 180);
    for (const QRgb pixel : PixelsOf(picture)) ASSERT_GE(qRed(pixel), qRed(middle));
}

TEST(GradientLayer, EveryStyleTurnsWithTheDial) {
    // Each angle is paired with a point near the side that it faces: up, right, down and left.
    const std::pair<int, QPoint> cases[] = {{0, {50, 10}}, {90, {89, 50}}, {180, {50, 89}}, {270, {10, 50}}};
    for (const auto& [angle, place] : cases) {
        // From black, which a rectangle has in its centre, to white.
        const auto lighterThere = [angle = angle, place = place](GradientFill::Style style) {
            // The rectangle's centre is moved off the middle, so that it has a direction which can
            // turn with the dial.
            const QImage turned = TurnedGradient({100, 100}, {.style = style, .angle = angle, .centreX = 90});
            // The point is compared with its mirror image through the middle: (50, 10) with (49,
            // 89).
            return qGreen(turned.pixel(place)) - qGreen(turned.pixel(QPoint(99, 99) - place));
        };
        EXPECT_GT(lighterThere(GradientFill::Linear), 100) << angle;
        // The sign is reversed because the black centre has moved towards the point.
        EXPECT_LT(lighterThere(GradientFill::Rectangle), -100) << angle;
    }
}

TEST(GradientLayer, PaintBlendsWithWhatLiesUnderIt) {
    QImage picture = GraysOf({10, 20, 30, 40});
    // The gradient's rectangle starts at column 2 and reaches beyond the picture, so the first two
    // pixels keep their grey and the others lose their blue.
    PaintGradientIntoLayer(picture, {}, {2, -1, 5, 5}, Flat(kYellow, GradientFill::NewLayer), Blend::Multiply,
                           100);
    EXPECT_EQ(PixelsOf(picture),
              (Colors{qRgb(10, 10, 10), qRgb(20, 20, 20), qRgb(30, 30, 0), qRgb(40, 40, 0)}));
}

TEST(GradientLayer, TheBaseColourColoursTheGradientAndTheModeBlendsIt) {
    GradientFill fill = Flat(qRgb(0, 0, 0), GradientFill::NewLayer);
    fill.colorMix = 80;  // of white: 204
    // With 204 over 100, Multiply gives 100 * 204 / 255 = 80, Darken keeps the smaller 100, and
    // ColorBurn gives 255 - 155 * 255 / 204 = 61.
    const std::pair<Blend, int> cases[] = {
        {Blend::Multiply, 80}, {Blend::Darken, 100}, {Blend::ColorBurn, 61}};
    for (const auto& [mode, level] : cases) {
        // Pixels with alpha 0 and 1 have next to nothing to blend with, so they take the plain 204
        // in each mode.
        QImage picture = PictureOf({kGrey, 0, qRgba(100, 100, 100, 1)});
        PaintGradientIntoLayer(picture, {}, {-2, -2, 9, 9}, fill, mode, 100);
        EXPECT_NEAR(qRed(picture.pixel(0, 0)), level, 1);
        // No edge where a cut-out fades away.
        for (const int x : {1, 2}) EXPECT_NEAR(qRed(picture.pixel(x, 0)), 204, 1);
    }
}

TEST(GradientLayer, DissolvedItCoversAShareOfThePixels) {
    QImage picture = NewPicture(1000, 1, kGrey);
    PaintGradientIntoLayer(picture, {}, {0, -4, 1000, 9}, Flat(kYellow, GradientFill::NewLayer),
                           Blend::Dissolve, 30);
    const Colors pixels = PixelsOf(picture);
    // Thirty per cent of 1000 pixels is 300, with room for the scatter.
    EXPECT_NEAR(std::ranges::count(pixels, kYellow), 300, 50);
    // Together the two colours account for the whole row, so no pixel is a mixture.
    EXPECT_EQ(std::ranges::count(pixels, kYellow) + std::ranges::count(pixels, kGrey), 1000);
}

}  // namespace

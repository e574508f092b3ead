/*
 * Runs effects that work on the surroundings of a pixel and compares the outcome with values
 * worked out by hand, with a slow count done here, or with limits that any outcome must keep. The
 * effects change the picture they are given, so the tests hold on to an untouched copy where they
 * need one. Those that use chance take a Random, and equal seeds must give equal pictures. Many
 * expected values count rows from the bottom, while QImage counts them from the top.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>

#include "core/base/random.h"
#include "core/effect/convolve.h"
#include "core/effect/mosaic.h"
#include "core/effect/oil_paint.h"
#include "core/effect/outline.h"
#include "core/effect/relief.h"
#include "core/effect/scatter.h"
#include "core/picture/picture.h"

namespace {

QRgb Gray(int value) {
    return qRgb(value, value, value);
}

// A picture of greys, its rows given from the top.
QImage Grays(const std::vector<std::vector<int>>& rows) {
    QImage picture = NewPicture(static_cast<int>(rows[0].size()), static_cast<int>(rows.size()));
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) picture.setPixel(x, y, Gray(rows[y][x]));
    return picture;
}

// A fixed seed makes the noise repeatable. Few levels give many pixels of the same grey, and so
// many ties for effects that count them.
QImage Noise(int width, int height, int levels, int alphas = 1) {
    Random random(11);
    QImage picture = NewPicture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture.setPixel(x, y,
                             qRgba(random.Below(levels), random.Below(levels), random.Below(levels),
                                   255 - random.Below(alphas)));
    return picture;
}

TEST(Relief, RisesFromTheRightAndFromAbove) {
    const QImage before = Grays({{50, 50, 50}, {100, 90, 90}, {100, 100, 100}});
    QImage emboss = before, out = before, in = before;
    EmbossImage(emboss, 2);
    EdgeReliefImage(out, 2);
    EdgeReliefImage(in, 2, true);
    // The pixel in the middle row: 10 above its neighbour, 50 above the one over it.
    EXPECT_EQ(emboss,
              Grays({{50, 50, 50}, {(148 + 228) / 2, (128 + 208) / 2, 90}, {128, (128 + 148) / 2, 100}}));
    // The sides are not averaged here, the larger one is taken: 228 out of 148 and 228. The top
    // row and the right column lack a neighbour and stay as they are.
    EXPECT_EQ(out, Grays({{50, 50, 50}, {228, 208, 90}, {128, 148, 100}}));
    // Both sides are inverted before the larger is taken: 255 - 148 = 107 wins over 255 - 228 =
    // 27. Inverting the result above would give 27 instead.
    EXPECT_EQ(in, Grays({{50, 50, 50}, {255 - 148, 127, 90}, {127, 127, 100}}));
}

TEST(OilPaint, TakesTheCommonestGrayOfItsWindow) {
    const QImage noise = Noise(280, 70, 9, 20);
    for (const QSize window : {QSize(1, 1), QSize(5, 3), QSize(50, 2), QSize(4, 60), QSize(0, 0)}) {
        // A window of 0 works like one of 1.
        const int wide = std::max(1, window.width()), high = std::max(1, window.height());
        QImage picture = noise;
        OilPaintImage(picture, window.width(), window.height());
        int wrong = 0;
        for (int y = 0; y < noise.height(); ++y) {
            for (int x = 0; x < noise.width(); ++x) {
                int counts[256] = {}, best = 0;
                // The last column has no pixel to its right, so its window is empty and it keeps
                // its colour.
                QRgb chosen = noise.pixel(x, y);
                for (int j = 0; j < high; ++j) {
                    // The window starts one pixel to the right of x and reaches up from row y. It
                    // is walked from its right end to the left and from the bottom row upwards,
                    // and this order matters because it settles ties.
                    for (int i = 0; i < wide; ++i) {
                        if (!noise.valid(x + wide - i, y - j)) continue;
                        const QRgb c = noise.pixel(x + wide - i, y - j);
                        const int gray = (qRed(c) + qGreen(c) + qBlue(c)) / 3;
                        // A level must beat the best count, not just equal it, so among equals the
                        // one that got there first stays. The colour is that of the pixel which
                        // raised the count, alpha included.
                        if (++counts[gray] <= best) continue;
                        best = counts[gray];
                        chosen = c;
                    }
                }
                wrong += picture.pixel(x, y) != chosen;
            }
        }
        EXPECT_EQ(wrong, 0) << wide << " x " << high;
    }
}

// More than 65535 pixels of one level in the window.
TEST(OilPaint, CountsWindowsOfAnySize) {
    QImage picture = NewPicture(300, 300, Gray(1));
    for (int y = 0; y < 80; ++y)
        for (int x = 0; x < 300; ++x) picture.setPixel(x, y, Gray(200));
    OilPaintImage(picture, 300, 300);
    // The window holds 299 columns: 220 rows of them make 65780 pixels of grey 1, against 23920 of
    // grey 200. A 16-bit counter would wrap to 244 and let the lighter grey win.
    EXPECT_EQ(picture.pixel(0, 299), Gray(1));
    // The window reaches up from row 10, where there is nothing but the lighter grey.
    EXPECT_EQ(picture.pixel(0, 10), Gray(200));
}

TEST(OilPaint, Smooths) {
    QImage picture = Grays({{7, 0, 90, 30}});
    OilPaintSmoothImage(picture, 1, 1, 3);  // the step before the mean: 0 90 30 30
    // The mean takes in just the pixels that exist: (0 + 90) / 2 = 45 at the left end, (0 + 90 +
    // 30) / 3 = 40 next to it, and (30 + 30) / 2 = 30 at the right end.
    EXPECT_EQ(picture, Grays({{45, 40, 50, 30}}));
}

TEST(Mosaic, StartsAtTheBottomLeft) {
    QImage picture = NewPicture(10, 10);
    // Red tells the column, green the row from the bottom, and alpha the column once more, to show
    // that it is not averaged.
    for (int y = 0; y < 10; ++y)
        for (int x = 0; x < 10; ++x) picture.setPixel(x, y, qRgba(10 * x, 10 * (9 - y), 0, 50 + x));
    MosaicImage(picture, 4, 4);
    // Columns 0 to 3 have the mean 15 and 4 to 7 the mean 55. The two left over make a narrower
    // block of 85, at the right and, for the rows, at the top.
    const int mean[] = {15, 15, 15, 15, 55, 55, 55, 55, 85, 85};
    for (int y = 0; y < 10; ++y)
        for (int x = 0; x < 10; ++x) EXPECT_EQ(picture.pixel(x, y), qRgba(mean[x], mean[9 - y], 0, 50 + x));
}

TEST(GlassBlocks, ShowTheirNeighbourhoodAtHalfSize) {
    const struct {
        int size;
        // The source column for each x. With size 4 the blocks begin at 2 and 6: the one at 2
        // shows the columns 0, 2, 4, 6, twice its own width around its middle, and the next one
        // shows 4, 6, 8, 10. Size 1 changes nothing.
        std::vector<int> columns;
    } cases[] = {
        {1, {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10}},
        {4, {0, 2, 0, 2, 4, 6, 4, 6, 8, 10, 8}},
        {5, {0, 2, 0, 1, 3, 5, 7, 4, 6, 8, 10}},
        {8, {0, 2, 4, 6, 0, 2, 4, 6, 8, 10, 12}},  // beyond the edge: the top row, but no column
    };
    for (const auto& c : cases) {
        for (const GlassAlpha alpha : {GlassAlpha::Moves, GlassAlpha::Stays}) {
            QImage picture = NewPicture(11, 11);
            for (int y = 0; y < 11; ++y)
                for (int x = 0; x < 11; ++x) picture.setPixel(x, y, qRgba(x, 10 - y, 0, 100 + x));
            GlassBlocksImage(picture, c.size, c.size, alpha);
            for (int y = 0; y < 11; ++y) {
                for (int x = 0; x < 11; ++x) {
                    // A source column past the right edge leaves the pixel wholly alone, its row
                    // included, whereas a source row past the top is held at the top row.
                    const bool stays = c.columns[x] > 10;
                    const int column = stays ? x : c.columns[x];
                    const int row = stays ? 10 - y : std::min(10, c.columns[10 - y]);
                    // Moves takes the alpha along from the source column, and Stays keeps the
                    // pixel's own.
                    EXPECT_EQ(picture.pixel(x, y),
                              qRgba(column, row, 0, 100 + (alpha == GlassAlpha::Moves ? column : x)))
                        << c.size << ": " << x << ", " << y;
                }
            }
        }
    }
}

TEST(Scatter, StaysWithinItsReachAndRepeatsWithItsSeed) {
    constexpr int kSide = 60;
    // A pixel's colour is its own place, so after the effect it tells where the colour came from.
    QImage places = NewPicture(kSide, kSide);
    for (int y = 0; y < kSide; ++y)
        for (int x = 0; x < kSide; ++x) places.setPixel(x, y, qRgb(x, y, 0));
    const struct {
        const char* name;
        std::function<void(QImage&, Random&)> effect;
        int left, right, up, down;  // how far a colour may come from
    } cases[] = {
        {"diffuse 2", [](QImage& p, Random& r) { DiffuseImage(p, 2, r); }, 0, 0, 0, 0},
        {"diffuse 3", [](QImage& p, Random& r) { DiffuseImage(p, 3, r); }, 1, 1, 1, 1},
        {"diffuse 4", [](QImage& p, Random& r) { DiffuseImage(p, 4, r); }, 2, 1, 1, 2},
        {"jitter 1", [](QImage& p, Random& r) { JitterImage(p, 1, 1, r); }, 0, 0, 0, 0},
        {"jitter 5 x 3", [](QImage& p, Random& r) { JitterImage(p, 5, 3, r); }, 0, 4, 2, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        QImage picture = places, again = places;
        // Two generators with one seed, as a shared one would go on with other numbers in the
        // second run.
        Random random(3), same(3);
        c.effect(picture, random);
        c.effect(again, same);
        EXPECT_EQ(picture, again);
        int left = 0, right = 0, up = 0, down = 0;
        for (int y = 0; y < kSide; ++y) {
            for (int x = 0; x < kSide; ++x) {
                // A positive dx means that the colour came from the right, a positive dy that it
                // came from below.
                const int dx = qRed(picture.pixel(x, y)) - x, dy = qGreen(picture.pixel(x, y)) - y;
                left = std::max(left, -dx), right = std::max(right, dx);
                up = std::max(up, -dy), down = std::max(down, dy);
            }
        }
        // Equality asks for more than staying within the reach: the farthest places must also have
        // been drawn somewhere among the 3600 pixels.
        EXPECT_EQ(left, c.left);
        EXPECT_EQ(right, c.right);
        EXPECT_EQ(up, c.up);
        EXPECT_EQ(down, c.down);
    }
}

// A picture that has room for a single disc, in the colour of its bottom left corner.
TEST(Spray, LaysSoftDiscs) {
    QImage picture = NewPicture(6, 6, qRgba(0, 0, 0, 90));
    picture.setPixel(0, 5, qRgba(255, 0, 0, 255));
    Random random(4);
    SprayImage(picture, 12, 12, random);
    QPoint center(-1, -1);
    // The disc's centre carries the full red but the old alpha of 90. The corner that gave the
    // colour has an alpha of 255 and so is not mistaken for it.
    for (int y = 0; y < 6; ++y)
        for (int x = 0; x < 6; ++x)
            if (picture.pixel(x, y) == qRgba(255, 0, 0, 90)) center = {x, y};
    ASSERT_GE(center.x(), 0);
    for (int y = 0; y < 6; ++y) {
        for (int x = 0; x < 6; ++x) {
            if (x == 0 && y == 5) continue;
            const int distance = static_cast<int>(std::hypot(x - center.x(), y - center.y()));
            // The ground has no red, so red is the strength of the disc. It falls by 255 / 11 for
            // each whole pixel of distance: at 3 it is 255 - 69.5, cut to 185.
            EXPECT_EQ(qRed(picture.pixel(x, y)), static_cast<int>(255 - distance * 255 / 11.0));
            EXPECT_EQ(qAlpha(picture.pixel(x, y)), 90);
        }
    }
}

TEST(Spray, CarriesNoColourFartherThanOneDisc) {
    QImage picture = NewPicture(60, 60, qRgb(200, 200, 200));
    for (int y = 0; y < 60; ++y)
        for (int x = 0; x < 20; ++x) picture.setPixel(x, y, qRgb(0, 0, 0));
    Random random(4);
    SprayImage(picture, 3, 3, random);
    // The last black column is 19, so with a size of 3 nothing dark may get past column 22.
    EXPECT_EQ(picture.copy(23, 0, 37, 60), NewPicture(37, 60, qRgb(200, 200, 200)));
}

// Discs cover one another: those that are laid side by side must not meet.
TEST(Spray, RepeatsWithItsSeed) {
    const QImage noise = Noise(700, 90, 256, 50);
    for (const QSize size : {QSize(2, 2), QSize(7, 9), QSize(12, 5)}) {
        QImage picture = noise;
        Random random(9);
        SprayImage(picture, size.width(), size.height(), random);
        EXPECT_NE(picture, noise);
        // A result that hung on the order in which the discs are laid might still match once by
        // chance, hence several runs.
        for (int i = 0; i < 5; ++i) {
            QImage again = noise;
            Random same(9);
            SprayImage(again, size.width(), size.height(), same);
            EXPECT_EQ(picture, again);
        }
    }
    QImage picture = noise;
    Random random;
    // A size of 1 in one direction is enough to leave the picture as it is, whatever the other
    // size and the seed.
    SprayImage(picture, 1, 12, random);
    EXPECT_EQ(picture, noise);
}

TEST(Convolve, WeighsNeighboursAndRepeatsTheEdge) {
    const struct {
        int size;
        // The rows of weights start at the bottom, so the second weight belongs to the pixel
        // below. Past the border the edge pixel is repeated: at the left end, the mean of three is
        // (10 + 10 + 20) / 3 = 13.
        std::vector<int> weights;
        // The sum is divided first and the offset added after. A divisor of 0 acts as 1: 90 from
        // below and an offset of 5 give 95.
        int divisor, offset;
        std::vector<std::vector<int>> result;
    } cases[] = {
        {3, {0, 0, 0, 1, 0, 0, 0, 0, 0}, 1, 0, {{10, 10, 20}, {90, 90, 0}}},  // the left neighbour
        {3, {0, 1, 0, 0, 0, 0, 0, 0, 0}, 0, 5, {{95, 5, 5}, {95, 5, 5}}},     // the one below
        {3, {0, 0, 0, 1, 1, 1, 0, 0, 0}, 3, 0, {{13, 23, 33}, {60, 30, 0}}},
        {1, {-1}, 1, 100, {{90, 80, 60}, {10, 100, 100}}},
    };
    for (const auto& c : cases) {
        QImage picture = Grays({{10, 20, 40}, {90, 0, 0}});
        ConvolveImage(picture, {c.size, c.weights, c.divisor, c.offset});
        EXPECT_EQ(picture, Grays(c.result));
    }
}

TEST(RetouchOutline, RecoloursWhereColoursMeet) {
    QImage halves = NewPicture(60, 20, qRgba(40, 60, 20, 200));
    for (int y = 0; y < 20; ++y)
        for (int x = 30; x < 60; ++x) halves.setPixel(x, y, qRgba(200, 220, 180, 200));
    QImage neutral = halves, inverted = halves, turned = halves, faint = halves;
    RetouchOutline(neutral, {});
    // An OutlineRetouch with its default values must not touch a pixel, even where the colours
    // meet.
    EXPECT_EQ(neutral, halves);

    OutlineRetouch retouch;
    retouch.invert = true;
    RetouchOutline(inverted, retouch);
    // Pixels well inside either half have no edge near them and keep their colour.
    EXPECT_EQ(inverted.pixel(5, 10), halves.pixel(5, 10));
    EXPECT_EQ(inverted.pixel(55, 10), halves.pixel(55, 10));
    EXPECT_NE(inverted, halves);

    // Hue 90 turns to 30, and to 330 where a pixel differs from both neighbours; the saturation is full.
    retouch = {};
    // Turns add up and wrap at 360: 90 + 300 gives 30, and a second turn gives 330. The value
    // stays at 60, the largest channel of the left half, and full saturation brings the smallest
    // to 0.
    retouch.hue = 300;
    retouch.saturation = 255;
    RetouchOutline(turned, retouch);
    int changed = 0;
    for (int x = 0; x < 30; ++x) {
        const QRgb now = turned.pixel(x, 10);
        // The width of the outline is left open here; what counts is that a changed pixel has one
        // of the two expected colours.
        if (now == halves.pixel(x, 10)) continue;
        ++changed;
        EXPECT_TRUE(now == qRgba(60, 30, 0, 200) || now == qRgba(60, 0, 30, 200)) << x;
    }
    EXPECT_GT(changed, 0);

    retouch = {};
    retouch.mode = Blend::Multiply;
    // At strength 0 the blend mode must have no effect.
    retouch.strength = 0;
    RetouchOutline(faint, retouch);
    EXPECT_EQ(faint, halves);
}

TEST(RetouchOutline, DarkensOrLightensAsItIsTold) {
    QImage halves = NewPicture(60, 20, Gray(100));
    for (int y = 0; y < 20; ++y)
        for (int x = 30; x < 60; ++x) halves.setPixel(x, y, Gray(250));
    // Beside the edge a pixel differs from both neighbours, and is recoloured twice.
    const std::pair<OutlineRetouch, int> cases[] = {{{.mode = Blend::Multiply}, 6},
                                                    {{.mode = Blend::Screen}, 220},
                                                    {{.value = 30}, 160},
                                                    {{.value = -30}, 40}};
    // Multiplied by itself, 100 becomes 39 and then 6; screened, it becomes 160 and then 220. A
    // value of 30 is added twice, which gives 160, or taken off twice, which gives 40. The
    // tolerance of 2 allows for rounding.
    for (const auto& [retouch, grey] : cases) {
        QImage picture = halves;
        RetouchOutline(picture, retouch);
        EXPECT_NEAR(qGreen(picture.pixel(29, 10)), grey, 2);
    }
}

TEST(Defringe, ClearsAroundTheEdge) {
    const struct {
        // The cleared frame is one pixel wider than the radius, as the border counts as an edge:
        // radius 1 leaves 8 x 8, radius 3 leaves 4 x 4, and -1 clears nothing.
        int radius;
        // A negative place means no hole. Around the one at (6, 6), radius 1 clears 5 x 5 pixels,
        // and they all lie inside the 8 x 8 that the frame leaves.
        QPoint hole;
        int left;  // visible pixels that remain of 12 x 12
    } cases[] = {
        {1, {-1, -1}, 64},          // a frame of two pixels
        {0, {-1, -1}, 100},         // the edge alone
        {3, {-1, -1}, 16},          //
        {1, {6, 6}, 64 - 25},       // and all that is two pixels from a hole
        {-1, {6, 6}, 12 * 12 - 1},  //
    };
    for (const auto& c : cases) {
        QImage picture = NewPicture(12, 12, Gray(9));
        if (c.hole.x() >= 0) picture.setPixel(c.hole, 0);
        DefringeImage(picture, c.radius);
        int left = 0;
        for (int y = 0; y < 12; ++y)
            for (int x = 0; x < 12; ++x) left += picture.pixel(x, y) == Gray(9);
        EXPECT_EQ(left, c.left) << c.radius;
    }
    // With no visible pixel there is nothing to clear, and the colour under the zero alpha must
    // stay too.
    QImage clear = NewPicture(5, 5, qRgba(1, 2, 3, 0));
    const QImage before = clear;
    DefringeImage(clear, 2);
    EXPECT_EQ(clear, before);
}

}  // namespace

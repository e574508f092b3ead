/*
 * Renders gradients in the different styles and checks colours, coverage and alpha. A GradientFill
 * goes into RenderGradient with a size, and the picture that comes back is probed at single
 * pixels, along rays from or to the centre, or as a whole. Green serves as the measure of
 * brightness, since the default colours are greys that run from dark to light.
 */
#include "core/effect/gradient_fill.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "core/pictures.h"

namespace {

TEST(GradientFill, LinearRunsAlongTheDial) {
    struct Case {
        bool reverse;
        int colorMix;
        std::vector<int> greys;
    };
    // From the first to the last column of 100. Reversing swaps dark and light, and a colorMix of
    // 50 starts the run halfway: 0 becomes 127 and 38 becomes 146, while the light end stays.
    const int columns[] = {0, 25, 50, 75, 99};
    for (const Case& c : {Case{false, 0, {0, 38, 129, 219, 254}}, Case{true, 0, {254, 216, 125, 35, 0}},
                          Case{false, 50, {127, 146, 191, 236, 254}}}) {
        const QImage picture = RenderGradient(
            {100, 50}, {.style = GradientFill::Linear, .reverse = c.reverse, .colorMix = c.colorMix});
        for (int i = 0; i < 5; ++i) {
            const QRgb top = picture.pixel(columns[i], 0);
            EXPECT_NEAR(qGreen(top), c.greys[i], 1) << columns[i];
            EXPECT_EQ(qAlpha(top), 255);
            // Within a column nothing may change, as the colours run straight across.
            for (int y = 0; y < 50; ++y) EXPECT_EQ(picture.pixel(columns[i], y), top);
        }
    }
    // Angle 0 runs from the bottom to the top, so the top is the lighter side.
    const QImage upwards = RenderGradient({50, 50}, {.style = GradientFill::Linear, .angle = 0});
    EXPECT_GT(qGreen(upwards.pixel(9, 0)), qGreen(upwards.pixel(9, 49)) + 100);
}

TEST(GradientFill, LinearShowsAllColoursOnAnyShape) {
    for (const QSize& size : {QSize(400, 300), QSize(3000, 40), QSize(40, 3000)})
        for (int angle = 0; angle < 360; angle += 15)
            for (const bool reverse : {false, true}) {
                const QImage picture =
                    RenderGradient(size, {.style = GradientFill::Linear, .angle = angle, .reverse = reverse});
                // The colours run from the corner that lies farthest back to the one opposite.
                const bool toRight = (angle < 180) != reverse,
                           toTop = (angle < 90 || angle >= 270) != reverse;
                const int right = size.width() - 1, bottom = size.height() - 1;
                // At 45 degrees without reversing, the light end is the top right corner and the
                // dark one the bottom left. Subtracting end from the bottom right corner gives the
                // one opposite. The long, thin shapes must reach both ends of the colours as well.
                const QPoint end(toRight ? right : 0, toTop ? 0 : bottom);
                EXPECT_GT(qGreen(picture.pixel(end)), 253) << size.width() << ' ' << angle;
                EXPECT_LT(qGreen(picture.pixel(QPoint(right, bottom) - end)), 2)
                    << size.width() << ' ' << angle;
            }
}

// The colours along single rays, step by step from a table of the ray's own.
TEST(GradientFill, PixelsHaveTheColoursOfTheirRays) {
    struct Case {
        int style;
        QPoint from, to;  // rows count from the bottom
        // How many entries the colour runs ahead of the step along the ray.
        int margin;
    };
    // This is centreX 30 and centreY 60 for a side of 400: 120 from the left and 240 from the top,
    // which is 160 from the bottom.
    const QPoint centre(120, 160);
    for (const Case& c :
         {Case{GradientFill::Rectangle, centre, {0, 40}, 5},
          Case{GradientFill::Rectangle, centre, {400, 300}, 0},
          Case{GradientFill::Triangle, centre, {280, 400}, 5},
          Case{GradientFill::Polygon, centre, {200, 0}, 5}, Case{GradientFill::Circle, {320, 360}, centre, 5},
          Case{GradientFill::Flower, {320, 360}, centre, 5}}) {
        GradientFill fill{.style = c.style, .centreX = 30, .centreY = 60};
        // The outline spans 400 x 400 like the picture, though it starts at (6000, 7000).
        fill.outline = {{6000, 7000}, {6400, 7400}, {6000, 7400}};
        const QImage picture = RenderGradient({400, 400}, fill);
        const QPoint way = c.to - c.from;
        // Steps count across and down together, so a diagonal way of 200 pixels each has 400. The
        // flower's table is shorter, with 210 entries, and from step 204 on its last colour is
        // expected.
        const int length = way.manhattanLength(),
                  count = (c.style == GradientFill::Flower ? 200 : length) + 10;
        const std::vector<QRgb> table = fill.gradient.BuildColourTable(count);
        // The first and last 20 steps are left out, so the ends of the ray are not judged.
        for (int step = 20; step < length - 20; step += 7) {
            const QPoint p = c.from + way * step / length;
            EXPECT_NEAR(qGreen(picture.pixel(p.x(), 399 - p.y())),
                        qGreen(table[std::min(step + c.margin, count - 1)]), 3)
                << c.style << " step " << step;
        }
    }
}

TEST(GradientFill, ShapesHaveNoHolesAndEndAtTheirRim) {
    GradientFill fill{.family = GradientFill::Change};
    // 700 points at 0.009 radians go just past a full turn and close an ellipse of 300 x 200, the
    // size of the picture.
    for (int i = 0; i < 700; ++i)
        fill.outline.emplace_back(qRound(150 * std::cos(i * 0.009)), qRound(100 * std::sin(i * 0.009)));
    for (int style = GradientFill::Linear; style <= GradientFill::Flower; ++style)
        for (const int centre : {0, 50, 100}) {
            fill.style = style;
            fill.centreX = centre;
            fill.angle = 37;
            const QImage picture = RenderGradient({300, 200}, fill);
            int holes = 0;
            for (int y = 0; y < 200; ++y)
                for (int x = 0; x < 300; ++x) {
                    // Pixels that must be covered, kept a little inside the rim so that rounding
                    // there does not count. The triangle is widest at the top row and ends in a
                    // point at the bottom; the other shapes fill the ellipse. The comparisons rely
                    // on the styles up to Rectangle being those that fill the whole picture.
                    const bool inside =
                        style <= GradientFill::Rectangle ||
                        (style == GradientFill::Triangle ? std::abs(x - 150) < (198 - y) * 0.75
                                                         : std::hypot((x - 150) / 1.5, y - 100) < 97);
                    holes += inside && qAlpha(picture.pixel(x, y)) == 0;
                }
            EXPECT_EQ(holes, 0) << style << ' ' << centre;
            // A corner outside the rim stays empty, which shows that the shapes do end.
            EXPECT_EQ(picture.pixel(2, 197) == 0, style > GradientFill::Rectangle) << style;
        }
}

TEST(GradientFill, OnlyAChangeKeepsTheAlphaOfTheStops) {
    GradientFill fill{.style = GradientFill::Rectangle};
    // Both ends get the same half-clear black, so any alpha other than 100 comes from the family
    // and not from blending.
    fill.gradient.SetStartPeg(qRgba(0, 0, 0, 100), 0);
    fill.gradient.SetEndPeg(qRgba(0, 0, 0, 100), 0);
    EXPECT_EQ(qAlpha(RenderGradient({9, 9}, fill).pixel(2, 2)), 255);
    fill.family = GradientFill::Change;
    EXPECT_NEAR(qAlpha(RenderGradient({9, 9}, fill).pixel(2, 2)), 100, 1);
    // A single pixel is the smallest picture, and each style must cope with having no length to
    // run along.
    for (fill.style = 0; fill.style <= GradientFill::Flower; ++fill.style)
        EXPECT_EQ(RenderGradient({1, 1}, fill).size(), QSize(1, 1));
}

}  // namespace

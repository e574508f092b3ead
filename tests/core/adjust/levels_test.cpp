/*
 * Runs grey and coloured pixels through ApplyLevels and compares what comes out, value by value.
 */
#include "core/adjust/levels.h"

#include <gtest/gtest.h>

#include "core/pictures.h"

using Values = std::vector<int>;

TEST(Levels, MovesEachValueByTheTable) {
    // With black 50 and white 200, 100 becomes (100 - 50) × 255 / 150 = 85. With both at 100 there
    // is no span to divide by, and the channel stays as it is, gain included.
    const struct {
        ChannelLevels levels;
        Values from;
        Values to;
    } cases[] = {
        {{.black = 50, .white = 200}, {0, 25, 50, 100, 125, 200, 255}, {0, 0, 0, 85, 127, 255, 255}},
        {{.outputBlack = 50}, {0, 50, 51, 255}, {9, 50, 51, 255}},
        {{.outputWhite = 200}, {0, 199, 200, 255}, {0, 199, 200, 244}},
        {{.gain = 1.5}, {0, 100, 200}, {0, 150, 255}},
        {{.black = 100, .white = 100, .outputBlack = 50, .gain = 2}, {0, 100, 101, 255}, {0, 100, 101, 255}},
    };
    for (const auto& c : cases) {
        QImage picture = GraysOf(c.from);
        ApplyLevels(picture, LevelsOptions(c.levels));
        EXPECT_EQ(GreensOf(picture), c.to);
    }
}

TEST(Levels, AtRestNothingChangesAndChannelsAreApart) {
    const std::vector<QRgb> pixels{qRgba(10, 20, 30, 0), qRgba(200, 100, 50, 77), qRgba(255, 0, 1, 255)};
    QImage picture = PictureOf(pixels);
    ApplyLevels(picture, {});
    EXPECT_EQ(PixelsOf(picture), pixels);
    LevelsOptions red;
    // Gain 0 empties red alone, and does so in the pixel with alpha 0 too.
    red.red.gain = 0;
    ApplyLevels(picture, red);
    EXPECT_EQ(PixelsOf(picture),
              (std::vector<QRgb>{qRgba(0, 20, 30, 0), qRgba(0, 100, 50, 77), qRgba(0, 0, 1, 255)}));
}

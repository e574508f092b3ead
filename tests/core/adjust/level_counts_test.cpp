/*
 * Checks the figures drawn from a picture's brightness counts, first through whole small pictures,
 * then on counts filled in by hand.
 */
#include "core/adjust/level_counts.h"

#include <gtest/gtest.h>

#include "core/pictures.h"

TEST(LevelCounts, FiguresAreThoseOfTheBrightness) {
    // Brightness is the largest channel, so dark counts as 100 and light as 200; hidden has alpha
    // 0 and must not count.
    const QRgb dark = qRgb(10, 100, 0), light = qRgba(50, 100, 200, 1), hidden = qRgba(255, 0, 0, 0);
    const struct {
        QImage picture;
        std::array<int, 6> figures;  // mean, median, deviation, lowest, highest, scale
    } cases[] = {{PictureOf({light, hidden, light}), {200, 200, 0, 200, 200, 1}},
                 {PictureOf({dark, dark, light, light}), {150, 150, 50, 100, 200, 2}},
                 {PictureOf({dark, dark, light}), {133, 100, 47, 100, 200, 1}}};
    for (const auto& [picture, figures] : cases) {
        const LevelCounts v = PictureLevels::Of(picture).brightness;
        EXPECT_EQ(
            (std::array{v.Mean(), v.Median(), v.Deviation(), v.Lowest(), v.Highest(), v.DrawingScale()}),
            figures);
    }
}

TEST(LevelCounts, TheLargestPicturesOverflowNothing) {
    LevelCounts levels;
    // The weighted sum, 300,000,000 × (55 + 255) = 93,000,000,000, does not fit into 32 bits.
    levels.counts[55] = levels.counts[255] = 300'000'000;
    EXPECT_EQ(levels.Mean(), 155);
    EXPECT_EQ(levels.Deviation(), 100);
}

/*
 * Checks the layout of a gradient bar in both directions and which stop is found under a point.
 */
#include "core/base/gradient_bar.h"

#include <gtest/gtest.h>

TEST(GradientBar, LaysOutBothWays) {
    GradientBar bar{QSize(120, 40)};
    EXPECT_FALSE(bar.IsVertical());
    EXPECT_EQ(bar.StripRect(), QRectF(5, 24, 110, 11));
    EXPECT_EQ(bar.PixelToPos(5), 0);
    // The strip's 110 pixels run from 5 to 114, which makes 109 steps; 116 lies beyond them and is
    // held to 1.
    EXPECT_EQ(bar.PixelToPos(116), 1);
    for (float position : {0.0f, 0.3f, 1.0f})
        EXPECT_FLOAT_EQ(bar.PixelToPos(bar.PosToPixel(position)), position);

    bar.size = QSize(40, 120);
    EXPECT_TRUE(bar.IsVertical());
    EXPECT_EQ(bar.StripRect(), QRectF(5, 5, 11, 110));
    // With this side hidden the strip takes over its room: 40 - 2 × 5 = 30.
    bar.shown[GradientBar::RightOrTop] = false;
    EXPECT_EQ(bar.StripRect(), QRectF(5, 5, 30, 110));
}

TEST(GradientBar, FindsWhatLiesOnTop) {
    const GradientBar bar{QSize(120, 40)};
    CGradient gradient;
    for (int pixel : {50, 55, 62, 80}) gradient.AddPeg(0, (pixel - 5) / 109.0f, 0);
    // The stop at 55 overlaps the one at 50 and gives way to row 1; 62 is far enough from 50 for
    // row 0.
    const int rows[] = {0, 1, 0, 0};
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(bar.GetPegRow(gradient, i), rows[i]) << i;
        EXPECT_EQ(bar.HitTest(gradient, bar.GetPegRect(gradient, i, GradientBar::RightOrTop).center()), i);
    }
    EXPECT_EQ(bar.HitTest(gradient, QPointF(80, 30)), CGradient::kNoPeg);
    EXPECT_EQ(bar.HitTest(gradient, QPointF(5, 6)), CGradient::kStartPeg);
    EXPECT_EQ(bar.HitTest(gradient, QPointF(115, 6)), CGradient::kEndPeg);

    // A stop that had to give way lies under the start's square.
    gradient.AddPeg(0, 0, 0);
    gradient.AddPeg(0, 0, 0);
    EXPECT_EQ(bar.GetPegRow(gradient, 1), 1);
    EXPECT_EQ(bar.HitTest(gradient, QPointF(5, 6)), CGradient::kStartPeg);
}

/*
 * Blurs along arcs round a centre with ForEachArcMean and checks the means it hands to a callback.
 * The first test compares them with RadialRotateBlur on the same picture, the second looks for
 * jumps between neighbouring rows.
 */
#include "core/transform/ring_blur.h"

#include <gtest/gtest.h>

#include "core/transform/radial_warp.h"

// Small pictures are blurred sample by sample, which is what the running sums must come to.
TEST(RingBlur, GivesEveryPixelTheMeanOfItsArc) {
    // Red is x and green is y, so the mean colour of an arc tells the mean place of its pixels.
    // Both sides stay below 256 to fit a byte.
    QImage picture = NewPicture(181, 160);
    for (int y = 0; y < 160; ++y)
        for (int x = 0; x < 181; ++x) picture.setPixel(x, y, qRgb(x, y, (x + y) / 2));
    for (const QPoint centre : {QPoint(90, 80), QPoint(181, -1)}) {
        for (const int degrees : {20, 180, 359}) {
            QImage sampled = picture, summed = NewPicture(181, 160);
            RadialRotateBlur(sampled, centre, degrees);
            const Rows rows = WriteRows(summed);
            // 250 reaches the farthest corner even from the outer centre: the root of 181² + 160²
            // is about 242.
            ForEachArcMean(ReadRows(picture), centre, 250, DegToRad(degrees),
                           [&](int x, int y, QRgb mean) { rows[y][x] = mean; });
            int apart = 0;
            for (int y = 4; y < 156; ++y) {
                for (int x = 4; x < 177; ++x) {
                    const QRgb a = summed.pixel(x, y), b = sampled.pixel(x, y);
                    ASSERT_EQ(qAlpha(a), 255) << x << ' ' << y;
                    // Adds at most 1 for a pixel, even if both channels are off.
                    apart += std::abs(qRed(a) - qRed(b)) > 4 || std::abs(qGreen(a) - qGreen(b)) > 4;
                }
            }
            EXPECT_LT(apart, 500) << degrees;  // where a ring grazes an edge
        }
    }
}

// Short arcs near the centre, longer ones farther out.
TEST(RingBlur, DoesNotFrayEdges) {
    constexpr int kWidth = 900, kHeight = 121;
    QImage stripes = NewPicture(kWidth, kHeight), blurred = stripes;
    for (int y = 0; y < kHeight; ++y)
        for (int x = 0; x < kWidth; ++x) stripes.setPixel(x, y, x / 100 % 2 ? 0xffffffff : 0xff000000);
    const Rows rows = WriteRows(blurred);
    // Three degrees are about 5 pixels of arc at a radius of 100 and 47 at 900.
    ForEachArcMean(ReadRows(stripes), {0, kHeight / 2}, kWidth + kHeight, DegToRad(3),
                   [&](int x, int y, QRgb mean) { rows[y][x] = mean; });
    for (int y = 1; y < kHeight; ++y)
        for (int x = 0; x < kWidth; ++x)
            ASSERT_NEAR(qRed(rows[y][x]), qRed(rows[y - 1][x]), 50) << x << ' ' << y;
}

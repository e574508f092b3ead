/*
 * Scales small pictures and compares the pixels with known numbers or with other operations.
 * Rescale is tried with its three ways of weighing, with empty pixels and with sizes it refuses.
 * Reshaped, which takes a QTransform, is then held against turning, cutting and rescaling done
 * separately.
 */
#include "core/transform/rescale.h"

#include <gtest/gtest.h>

#include "core/pictures.h"
#include "core/transform/turn.h"

TEST(Rescale, WeighsPixelsByTheWayThatIsAskedFor) {
    const struct {
        Resampling way;
        // Box takes whole pixels: three from ten are the means of 3, 4 and 3 of them, as in (0 + 0
        // + 90) / 3 = 30 and (200 + 10 + 255 + 30) / 4 = 124. Enlarged to 15, it repeats the
        // nearest pixel.
        std::vector<int> expected;
    } cases[] = {
        {Resampling::Box, {75}},
        {Resampling::Box, {30, 124, 53}},
        {Resampling::Box, {0, 145, 133, 45, 50}},
        {Resampling::Box, {0, 0, 0, 90, 200, 200, 10, 255, 255, 30, 60, 60, 0, 100, 100}},
        {Resampling::CatmullRom, {52, 124, 51}},
        {Resampling::CatmullRom, {3, 116, 136, 61, 49}},
        {Resampling::CatmullRom,
         {0, 0, 0, 16, 64, 123, 193, 163, 34, 52, 217, 226, 79, 22, 53, 48, 6, 18, 80, 109}},
        {Resampling::Lanczos, {51, 127, 49}},
        {Resampling::Lanczos, {1, 0, 36, 168, 152, 18, 248, 89, 31, 35, 19, 106}},
    };
    for (const auto& c : cases) {
        const int size = static_cast<int>(c.expected.size());
        const std::vector<int> row{0, 0, 90, 200, 10, 255, 30, 60, 0, 100};
        EXPECT_EQ(GreensOf(Rescale(GraysOf(row), {size, 1}, c.way)), c.expected) << size;
        // The same values stood on end must give the same numbers, so both directions are weighed
        // alike.
        EXPECT_EQ(GreensOf(Rescale(GraysOf(row, 10), {1, size}, c.way)), c.expected) << size << " high";
    }
}

TEST(Rescale, EmptinessLendsNoColor) {
    // Half a red picture is empty, in a colour that nobody may see.
    QImage picture = PictureOf({qRgb(200, 0, 0), qRgb(200, 0, 0), qRgba(0, 255, 0, 0), qRgba(0, 255, 0, 0)});
    picture.setDotsPerMeterX(1234);
    for (const Resampling way : {Resampling::Box, Resampling::CatmullRom, Resampling::Lanczos})
        for (const int width : {1, 3, 9, 40}) {
            // Colours have to be weighed by alpha. A plain mean would mix the hidden green into
            // the red at the border.
            const QImage scaled = Rescale(picture, {width, 5}, way);
            EXPECT_EQ(scaled.dotsPerMeterX(), 1234);
            for (const QRgb pixel : PixelsOf(scaled))
                ASSERT_EQ(pixel & 0xffffff, qAlpha(pixel) == 0 ? 0u : 200u << 16) << width;
        }
    // Two opaque and two empty pixels: 510 / 4 = 127.5, rounded up.
    EXPECT_EQ(qAlpha(Rescale(picture, {1, 1}, Resampling::Box).pixel(0, 0)), 128);
    EXPECT_EQ(Rescale(picture, picture.size(), Resampling::Lanczos), picture);
    EXPECT_TRUE(Rescale(picture, {0, 5}, Resampling::Box).isNull());
    EXPECT_TRUE(Rescale(picture, {kMaxPictureSide + 1, 1}, Resampling::Box).isNull());
}

// Nothing is lost against the changes themselves, one after the other.
TEST(Reshaped, LaysPixelsWhereTurnsCutsAndOtherSizesLayThem) {
    QImage picture = NewPicture(30, 20);
    // Neighbours differ strongly and alpha runs from 255 down to 106, so a pixel laid one place
    // off shows.
    for (int i = 0; i < 600; ++i)
        picture.setPixel(i % 30, i / 30, qRgba(i * 37 % 256, i / 3, i * i % 256, 255 - i / 4));
    const auto resized = [](const QImage& p, int width, int height) {
        return Rescale(p, {width, height}, Resampling::CatmullRom);
    };
    const struct {
        // QTransform takes m11, m12, m21, m22, dx, dy. The first case sends (x, y) to (y, 30 - x),
        // which turns the picture anticlockwise and makes it 20 by 30.
        QTransform way;
        QImage expected;
    } cases[] = {
        {{0, -1, 1, 0, 0, 30}, RotatePicture(picture, 90)},
        {{-1, 0, 0, -1, 30, 20}, RotatePicture(picture, 180)},
        {{1, 0, 0, 1, -7, 4}, CopyRect(picture, {7, -4, 30, 20})},
        {{0.5, 0, 0, 0.3, 0, 0}, resized(picture, 15, 6)},
        {{1.5, 0, 0, 2, 0, 0}, resized(picture, 45, 40)},
        {{0, 0.5, -0.5, 0, 10, 0}, RotatePicture(resized(picture, 15, 10), 270)},
    };
    for (const auto& c : cases) {
        const QImage reshaped = Reshaped(picture, c.way, c.expected.size());
        ASSERT_EQ(reshaped.size(), c.expected.size());
        for (int y = 0; y < reshaped.height(); ++y)
            for (int x = 0; x < reshaped.width(); ++x) {
                const QRgb is = reshaped.pixel(x, y), wanted = c.expected.pixel(x, y);
                // One channel at a time, since a difference of 1 in alpha would be huge in the
                // packed number.
                for (const int shift : {0, 8, 16, 24})
                    ASSERT_NEAR(is >> shift & 255, wanted >> shift & 255, 1)
                        << &c - cases << ' ' << x << ' ' << y;
            }
    }
    EXPECT_TRUE(Reshaped({}, {}, {3, 3}).isNull());
}

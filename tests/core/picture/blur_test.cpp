/*
 * Checks the box blurs against results that can be worked out by hand. BoxMean is compared byte by
 * byte with SlowMean, which adds up each window anew, for every edge rule, in colour and in grey.
 * BoxBlur and BoxBlurPadded get tiny pictures with known outcomes.
 */
#include <gtest/gtest.h>

#include "core/base/random.h"
#include "core/picture/box_mean.h"
#include "core/pictures.h"

namespace {

QImage Noise(int width, int height) {
    QImage picture = NewPicture(width, height);
    Random random(7);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            WriteRows(picture)[y][x] =
                qRgba(random.Below(256), random.Below(256), random.Below(256), random.Below(256));
    return picture;
}

// One byte of the mean, pixel by pixel.
int SlowMean(const QImage& picture, const BoxWindow& window, int x, int y, int byte) {
    const int step = picture.depth() / 8;
    const auto find = [&](int p, int count, int size, int before) {
        if (p >= 0 && p < count) return p;
        // Strip moves an outside place inwards by the longer arm of the window. With size 4 and
        // nothing before, that is 3, so in 9 columns place 9 reads column 6. The clamp then
        // catches what is still outside.
        if (window.edge == Edge::Strip) p += (p < 0 ? 1 : -1) * std::max(before, size - 1 - before);
        return window.edge == Edge::Inside || window.edge == Edge::Zero ? -1 : std::clamp(p, 0, count - 1);
    };
    int sum = 0, read = 0;
    for (int j = y - window.above; j < y - window.above + window.height; ++j) {
        for (int i = x - window.left; i < x - window.left + window.width; ++i) {
            const int column = find(i, picture.width(), window.width, window.left);
            const int row = find(j, picture.height(), window.height, window.above);
            const bool inside = column >= 0 && row >= 0;
            // Zero counts outside places as black pixels, Inside leaves them out: at a corner, a
            // centred 3 by 3 window divides by 9 or by 4.
            if (inside || window.edge == Edge::Zero) ++read;
            if (inside) sum += picture.constScanLine(row)[column * step + byte];
        }
    }
    // The division rounds down, and the 1 covers a window that read nothing.
    return sum / std::max(1, read);
}

}  // namespace

TEST(BoxMean, IsTheMeanOfTheWindow) {
    const QImage picture = Noise(9, 150);
    const QImage mask = picture.convertToFormat(QImage::Format_Grayscale8);
    // Width, height, left, above. The last one is wider than the 9 columns, so it passes both
    // sides at once.
    const BoxWindow windows[] = {{3, 3, 1, 1}, {4, 2, 0, 1},    {1, 40, 0, 20},
                                 {5, 5, 2, 2}, {6, 100, 3, 50}, {20, 7, 10, 3}};
    for (const Edge edge : {Edge::Repeat, Edge::Strip, Edge::Inside, Edge::Zero}) {
        for (BoxWindow window : windows) {
            window.edge = edge;
            for (const QImage& source : {picture, mask}) {
                const QImage mean = BoxMean(source, window);
                int wrong = 0;
                for (int y = 0; y < source.height(); ++y)
                    for (int i = 0; i < source.width() * source.depth() / 8; ++i) {
                        const int step = source.depth() / 8;
                        // Byte i belongs to pixel i / step and is its channel i % step. Wrong
                        // bytes are counted, to give one message per picture.
                        wrong += mean.constScanLine(y)[i] != SlowMean(source, window, i / step, y, i % step);
                    }
                EXPECT_EQ(wrong, 0) << window.width << " x " << window.height << ", edge " << int(edge);
            }
        }
    }
}

TEST(BoxBlur, LooksToTheRightAndUp) {
    QImage row = GraysOf({0, 0, 90, 0});
    BoxBlur(row, 3, 1);
    // The first pixel is the mean of 0, 0 and 90, so the window starts at the pixel itself.
    EXPECT_EQ(GreensOf(row), (std::vector<int>{30, 30, 30, 0}));
    QImage column = GraysOf({0, 90, 0, 0}, 4);
    BoxBlur(column, 1, 3);
    EXPECT_EQ(GreensOf(column), (std::vector<int>{0, 30, 30, 30}));
    // Alpha stays, and a window of no size is one pixel.
    const std::vector<QRgb> pixels{qRgba(0, 0, 0, 0), qRgba(90, 60, 30, 80)};
    QImage picture = PictureOf(pixels);
    BoxBlur(picture, 0, 0);
    EXPECT_EQ(PixelsOf(picture), pixels);
    BoxBlur(picture, 2, 2);
    EXPECT_EQ(PixelsOf(picture), (std::vector<QRgb>{qRgba(45, 30, 15, 0), pixels[1]}));
}

TEST(BoxBlur, PaddedSpreadsAllFourChannels) {
    QImage picture = NewPicture(5, 5);
    picture.setPixel(2, 2, qRgba(255, 90, 9, 180));
    const QImage before = picture;
    for (const int size : {-1, 0, 1, 5, 6}) {
        // Sizes below 2, and those that reach the side of 5, must change nothing.
        BoxBlurPadded(picture, size);
        EXPECT_EQ(picture, before) << size;
    }
    BoxBlurPadded(picture, 3);
    for (int y = 0; y < 5; ++y)
        for (int x = 0; x < 5; ++x)
            EXPECT_EQ(ReadRows(picture)[y][x], x % 4 && y % 4 ? qRgba(28, 10, 1, 20) : 0u) << x << ',' << y;
}

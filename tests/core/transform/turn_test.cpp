/*
 * Checks flips and turns against pixels and positions worked out by hand. Small numbered pictures
 * settle the quarter turns exactly, while larger ones carry one white pixel whose landing place,
 * found by Dot, shows angle and axis. Positive angles turn counterclockwise as seen on the screen,
 * where y grows downwards.
 */
#include "core/transform/turn.h"

#include <gtest/gtest.h>

#include "core/pictures.h"

namespace {

using Colors = std::vector<QRgb>;

const QRgb kBlack = qRgb(0, 0, 0), kWhite = qRgb(255, 255, 255);

// Where the white pixel of a black picture lies.
QPoint Dot(const QImage& picture) {
    // The search starts at (0, 0) and moves on for a strictly brighter pixel, so the first of
    // equals wins and a black picture gives (0, 0).
    QPoint dot;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (qGreen(picture.pixel(x, y)) > qGreen(picture.pixel(dot))) dot = QPoint(x, y);
    return dot;
}

}  // namespace

TEST(Turn, QuartersAndFlipsMovePixelsAndNothingElse) {
    const struct {
        const char* name;
        void (*change)(QImage&);
        QSize size;
        // Listed row by row. The source reads 1 2 3 over 4 5 6, so a turn by 90 puts the last
        // column on top: 3 6, then 2 5, then 1 4.
        Colors pixels;
    } cases[] = {
        {"left and right", FlipHorizontal, {3, 2}, {3, 2, 1, 6, 5, 4}},
        {"top and bottom", FlipVertical, {3, 2}, {4, 5, 6, 1, 2, 3}},
        {"0", [](QImage& p) { p = RotatePicture(p, 0); }, {3, 2}, {1, 2, 3, 4, 5, 6}},
        {"90", [](QImage& p) { p = RotatePicture(p, 90); }, {2, 3}, {3, 6, 2, 5, 1, 4}},
        {"180", [](QImage& p) { p = RotatePicture(p, 180); }, {3, 2}, {6, 5, 4, 3, 2, 1}},
        {"-90", [](QImage& p) { p = RotatePicture(p, -90); }, {2, 3}, {4, 1, 5, 2, 6, 3}},
        {"450", [](QImage& p) { p = RotatePicture(p, 450); }, {2, 3}, {3, 6, 2, 5, 1, 4}},
    };
    for (const auto& c : cases) {
        QImage picture = PictureOf({1, 2, 3, 4, 5, 6}, 2);
        picture.setDotsPerMeterX(100);
        picture.setDotsPerMeterY(200);
        c.change(picture);
        ASSERT_EQ(picture.size(), c.size) << c.name;
        EXPECT_EQ(PixelsOf(picture), c.pixels) << c.name;
        // A quarter turn swaps the two resolutions along with the sides: a result 2 wide must
        // report 200 across.
        EXPECT_EQ(picture.dotsPerMeterX(), c.size.width() == 3 ? 100 : 200) << c.name;
    }
    QImage none;
    FlipHorizontal(none);
    FlipVertical(none);
    EXPECT_TRUE(RotatePicture(none, 30).isNull());
}

TEST(Turn, AnyAngleGrowsThePictureAndLeavesTheCornersEmpty) {
    QImage picture = NewPicture(101, 61, kBlack);
    picture.setPixel(90, 30, kWhite);  // 40 to the right of the middle
    const struct {
        double degrees;
        QSize size;
        // For 30 degrees, 40 * cos 30 is about 35 across and 40 * sin 30 is 20 upwards, hence -20.
        QPoint dot;  // from the middle
    } cases[] = {{30, {119, 104}, {35, -20}}, {135, {116, 116}, {-28, -28}}, {-45, {116, 116}, {28, 28}}};
    for (const auto& c : cases) {
        const QImage turned = RotatePicture(picture, c.degrees);
        EXPECT_EQ(turned.size(), c.size) << c.degrees;
        EXPECT_LE((Dot(turned) - turned.rect().center() - c.dot).manhattanLength(), 2) << c.degrees;
        EXPECT_EQ(turned.pixel(0, 0), 0u) << c.degrees;
        // Nothing of the emptiness around it darkens or lightens the edge.
        for (const QRgb pixel : PixelsOf(RotatePicture(NewPicture(60, 40, kWhite), c.degrees)))
            ASSERT_EQ(pixel | 0xff000000, qAlpha(pixel) == 0 ? kBlack : kWhite) << c.degrees;
    }
}

TEST(Turn, InPlaceThePictureKeepsItsSize) {
    QImage picture = NewPicture(21, 21, kBlack);
    picture.setPixel(17, 10, kWhite);
    const QPointF middle(10.5, 10.5);
    const struct {
        double degrees;
        QPointF axis, shift;
        // The dot starts 7 right of the middle, so 90 degrees take it 7 above, to (10, 3). About
        // (10.5, 15.5) a half turn sends its centre (17.5, 10.5) to (3.5, 20.5), which is pixel
        // (3, 20).
        QPoint dot;
    } cases[] = {{0, middle, {}, {17, 10}},
                 {90, middle, {}, {10, 3}},
                 {0, middle, {3, -2}, {20, 8}},
                 {180, {10.5, 15.5}, {}, {3, 20}}};
    for (const auto& c : cases) {
        const QImage turned = RotateInPlace(picture, c.degrees, c.axis, c.shift);
        EXPECT_EQ(turned.size(), picture.size());
        EXPECT_EQ(Dot(turned), c.dot) << c.degrees;
        EXPECT_EQ(turned.pixel(c.dot), kWhite) << c.degrees;
    }
    EXPECT_EQ(RotateInPlace(picture, 0, middle, {3, 0}).pixel(0, 10), 0u) << "what is uncovered is empty";
}

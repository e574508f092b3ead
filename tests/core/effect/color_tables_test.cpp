/*
 * Checks byte tables applied to a channel of a picture, and colour tables built from gradient
 * stops. The curve tests change a picture in place and compare whole pixels, alpha included, with
 * values worked out by hand. The stop tests look at the entries and the size of the table that
 * comes back.
 */
#include <gtest/gtest.h>

#include "core/effect/channel_curves.h"
#include "core/effect/stop_colors.h"

namespace {

constexpr CurveChannel kChannels[] = {CurveChannel::Cmyk,   CurveChannel::Cyan,       CurveChannel::Magenta,
                                      CurveChannel::Yellow, CurveChannel::Black,      CurveChannel::Hsv,
                                      CurveChannel::Hue,    CurveChannel::Saturation, CurveChannel::Value};

TEST(ChannelCurves, AStraightLineChangesNothing) {
    // Red and green run through all their pairs, and alpha varies too. A straight table must
    // survive the way to inks or to hue, saturation and value and back without a rounding error.
    QImage colors = NewPicture(256, 256);
    for (int y = 0; y < 256; ++y)
        for (int x = 0; x < 256; ++x) colors.setPixel(x, y, qRgba(x, y, (x * 7 + y * 13) % 256, y));
    const ByteTable straight = TableOf([](int i) { return i; });
    for (const CurveChannel channel : kChannels) {
        QImage picture = colors;
        ApplyChannelTable(picture, straight, channel);
        EXPECT_EQ(picture, colors) << static_cast<int>(channel);
    }
    QImage picture = colors;
    ApplyGreyContrastTable(picture, straight);
    EXPECT_EQ(picture, colors);
}

TEST(ChannelCurves, RunOverTheirChannel) {
    const ByteTable none = TableOf([](int) { return 0; }), half = TableOf([](int i) { return i / 2; }),
                    full = TableOf([](int) { return 255; });
    // Inks 0, 100, 150 and black 55.
    const QRgb color = qRgba(200, 100, 50, 7);
    // Halving all inks gives 0, 50, 75 and black 27, so red is 255 - 0 - 27 = 228, green 178 and
    // blue 153. Full cyan takes red below 0, where it is held at 0. The alpha of 7 stays in all
    // cases.
    const struct {
        CurveChannel channel;
        const ByteTable& curve;
        QRgb result;
    } cases[] = {
        {CurveChannel::Cmyk, half, qRgba(228, 178, 153, 7)},
        {CurveChannel::Cmyk, none, qRgba(255, 255, 255, 7)},
        {CurveChannel::Cyan, full, qRgba(0, 100, 50, 7)},
        {CurveChannel::Magenta, half, qRgba(200, 150, 50, 7)},
        {CurveChannel::Yellow, none, qRgba(200, 100, 200, 7)},
        {CurveChannel::Black, none, qRgba(255, 155, 105, 7)},
        {CurveChannel::Black, full, qRgba(0, 0, 0, 7)},
        {CurveChannel::Saturation, none, qRgba(200, 200, 200, 7)},
        {CurveChannel::Value, half, qRgba(100, 50, 25, 7)},
        {CurveChannel::Hue, none, qRgba(200, 50, 50, 7)},
        {CurveChannel::Hsv, none, qRgba(0, 0, 0, 7)},
    };
    for (const auto& c : cases) {
        QImage picture = NewPicture(1, 1, color);
        ApplyChannelTable(picture, c.curve, c.channel);
        const QRgb p = picture.pixel(0, 0);
        EXPECT_EQ(p, c.result) << static_cast<int>(c.channel) << ": " << qRed(p) << " " << qGreen(p) << " "
                               << qBlue(p);
    }
    // A grey has no hue: if its saturation of 0 went through this table to 255, it would turn into
    // a pure colour.
    QImage grey = NewPicture(1, 1, qRgb(90, 90, 90));
    ApplyChannelTable(grey, full, CurveChannel::Saturation);
    EXPECT_EQ(grey.pixel(0, 0), qRgb(90, 90, 90));
}

TEST(ChannelCurves, Contrast) {
    const ByteTable none = TableOf([](int) { return 0; }), twice = TableOf([](int i) { return 2 * i; });
    // The distance from 128 is what gets scaled. Doubled, 100 goes from 28 below to 56 below,
    // which is 72; 140 goes to 152, and 200 would reach 272 and is held at 255.
    const struct {
        const ByteTable& curve;
        QRgb color, result;
    } cases[] = {
        {none, qRgba(9, 200, 30, 7), qRgba(128, 128, 128, 7)},
        {none, qRgb(0, 255, 255), qRgb(0, 255, 255)},  // its tone is 0: there is nothing to scale by
        {twice, qRgba(100, 200, 140, 7), qRgba(72, 255, 152, 7)},
    };
    for (const auto& c : cases) {
        QImage picture = NewPicture(1, 1, c.color);
        ApplyGreyContrastTable(picture, c.curve);
        EXPECT_EQ(picture.pixel(0, 0), c.result);
    }
}

TEST(StopColours, BlendedAndInBands) {
    const std::vector<ColorStop> stops{{0.0, 0}, {1.0, 0xffffffff}};
    // The stops differ in alpha as well, so the same value is expected in all four bytes.
    const auto gray = [](uint v) { return v << 24 | v << 16 | v << 8 | v; };
    const std::vector<QRgb> blended = BuildStopColourTable(10, -1, stops),
                            bands = BuildStopColourTable(10, 2, stops);
    ASSERT_EQ(blended.size(), 10u);
    ASSERT_EQ(bands.size(), 10u);
    // Entry i stands for the position i / 10, so the last one is 229 and not the end colour. Two
    // bands take the colours at their middles, a quarter and three quarters of 255.
    for (int i = 0; i < 10; ++i) {
        EXPECT_EQ(blended[i], gray(255 * i / 10)) << i;
        EXPECT_EQ(bands[i], gray(i < 5 ? 63 : 191)) << i;
    }
    EXPECT_TRUE(BuildStopColourTable(0, -1, stops).empty());
    EXPECT_TRUE(BuildStopColourTable(65536, -1, stops).empty());
    // Seven bands of 9362 entries leave one over, and the table must still have its full size.
    EXPECT_EQ(BuildStopColourTable(65535, 7, stops).size(), 65535u);

    const std::vector<ColorStop> three{{0.0, 0xffff0000}, {0.5, 0xff00ff00}, {1.0, 0xff0000ff}};
    const std::vector<QRgb> table = BuildStopColourTable(4, -1, three);
    EXPECT_EQ(table, (std::vector<QRgb>{0xffff0000, 0xff7f7f00, 0xff00ff00, 0xff007f7f}));
    // Two stops at one place leave no distance to divide by; the first one's colour counts.
    EXPECT_EQ(InterpolateStopColour({0.5, 7}, {0.5, 9}, 0.5f), 7u);
}

}  // namespace

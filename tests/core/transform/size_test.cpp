/*
 * Checks the arithmetic of ImageSize, which ties pixels, lengths and resolution together, and the
 * rectangle that TrimmedRect finds. SizeOf supplies a 400 by 300 picture of a given density; the
 * trim test adds pixels step by step, so its checks depend on their order.
 */
#include <gtest/gtest.h>

#include "core/picture/picture.h"
#include "core/transform/image_size.h"
#include "core/transform/trim.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// 3780 dots per metre are 96 per inch and 2835 are 72, as 2835 * 0.0254 = 72.01.
ImageSize SizeOf(int dotsPerMetre) {
    QImage picture = NewPicture(400, 300);
    picture.setDotsPerMeterX(dotsPerMetre);
    return ImageSize(picture);
}

}  // namespace

TEST(ImageSize, UnitsAndResolution) {
    EXPECT_EQ(SizeOf(3780).Resolution(), 96);
    ImageSize size = SizeOf(2835);
    size.units[ImageSize::Height] = ImageSize::Inch;
    EXPECT_EQ(size.Length(ImageSize::Height), 4.17);
    // At 7 the width is only about 39 pixels. Going on from that rounded number would give 802 at
    // 144, so the length must be kept exactly to reach 800.
    for (const int resolution : {7, 144}) EXPECT_TRUE(size.SetResolution(resolution));
    EXPECT_EQ(size.Pixels(), QSize(800, 600));
    EXPECT_EQ(size.Length(ImageSize::Height), 4.17);
    size.units[ImageSize::Width] = ImageSize::Centimetre;
    EXPECT_TRUE(size.SetLength(ImageSize::Width, 10));
    EXPECT_EQ(size.Pixels(), QSize(566, 425));
    EXPECT_EQ(size.Length(ImageSize::Width), 10);
    size.perCentimetre = true;
    EXPECT_EQ(size.Resolution(), 56.69);
}

TEST(ImageSize, WhatCannotBeIsCorrected) {
    const struct {
        bool tied;
        int height;
        // The second size keeps 4 to 3 and comes to just under 600 million pixels. Untied, the
        // width stays at 400.
        QSize pixels;
        QString reason;
    } cases[] = {
        {true, 0, {2, 2}, u"长度实际值不能小于2"_s},
        {true, 99999999, {28284, 21213}, u"超出内存大小，最大长度为：21213像素最大宽度为:28284像素"_s},
        {false, 70000, {400, 60000}, u"最大长度不能超过60000像素"_s}};
    for (const auto& c : cases) {
        ImageSize size = SizeOf(2835);
        size.tied = c.tied;
        EXPECT_EQ(size.SetLength(ImageSize::Height, c.height).Reason(), c.reason);
        EXPECT_EQ(size.Pixels(), c.pixels);
    }
    ImageSize size = SizeOf(2835);
    EXPECT_FALSE(size.SetResolution(99999));
    EXPECT_TRUE(IsPictureSize(size.Pixels().width(), size.Pixels().height()));
    EXPECT_FALSE(size.SetResolution(1));
    EXPECT_EQ(size.Pixels(), QSize(400, 300));
}

TEST(Trim, FindsTheContent) {
    for (const QRgb margin : {qRgba(5, 5, 5, 0), qRgb(255, 255, 255)}) {
        QImage picture = NewPicture(100, 80, margin);
        EXPECT_TRUE(TrimmedRect(picture, {}).isEmpty());
        picture.setPixel(10, 44, qRgb(0, 0, 0));
        // An alpha of 1 is enough to count as content.
        picture.setPixel(59, 5, qRgba(0, 0, 0, 1));
        EXPECT_EQ(TrimmedRect(picture, {}), QRect(10, 5, 50, 40));
        EXPECT_EQ(TrimmedRect(picture, {.bottom = false, .right = false}), QRect(10, 5, 90, 75));
        EXPECT_EQ(TrimmedRect(picture, {TrimOptions::Transparent}).width(), qAlpha(margin) ? 100 : 50);
        // Now the upper left corner differs from the margin, so with the colour taken from the
        // lower right it is content itself.
        picture.setPixel(0, 0, qRgb(1, 1, 1));
        EXPECT_EQ(TrimmedRect(picture, {TrimOptions::BottomRightColor}), QRect(0, 0, 60, 45));
    }
}

/*
 * Checks how a change to a picture is confined to a selection and blended in by its mask values.
 * ApplyMasked hands a callback a picture to change, and the tests then compare pixels inside and
 * outside the selection and look at the result it returns. A Scope decides what the callback is
 * given and whether it may change the size. MixPaintByMask is checked apart from that, with single
 * colours for painting and for erasing.
 */
#include "core/select/masked.h"

#include "drawn_mask.h"

namespace {

void InvertColors(QImage& picture) {
    picture.invertPixels(QImage::InvertRgb);
}

}  // namespace

TEST(Masked, WeighsByTheMask) {
    CObjSelect selection;
    selection.CreateBlank(QRect(1, 0, 5, 1));
    const int masks[] = {128, 129, 192, 254, 255};
    // Inverting takes red from 100 to 155. Mask 128 has no effect and 255 the full one; 192 weighs
    // 128 of 255, so 55 * 128 / 255 adds 27.
    const int reds[] = {100, 100, 127, 154, 155};
    for (int i = 0; i < 5; ++i) selection.SetPixel(i, 0, masks[i]);
    for (const Scope scope : {Scope::SelectionBox, Scope::WholePicture}) {
        QImage picture = NewPicture(7, 1, qRgba(100, 100, 100, 77));
        ASSERT_TRUE(ApplyMasked(picture, selection, InvertColors, scope));
        EXPECT_EQ(qRed(picture.pixel(0, 0)), 100);
        EXPECT_EQ(qRed(picture.pixel(6, 0)), 100);
        for (int i = 0; i < 5; ++i)
            EXPECT_EQ(picture.pixel(1 + i, 0), qRgba(reds[i], reds[i], reds[i], 77)) << masks[i];
    }
}

TEST(Masked, WorksOnTheSelectionOrOnEverything) {
    QImage picture = NewPicture(6, 5, 0xff000000);
    ASSERT_TRUE(ApplyMasked(picture, CObjSelect(), InvertColors));
    EXPECT_EQ(picture.pixel(5, 4), 0xffffffff);

    CObjSelect selection;
    // Inside the 6 by 5 picture this leaves columns 0 to 2 and rows 2 to 4, hence a part of 3 by
    // 3.
    selection.SelectRect(QRect(-3, 2, 6, 20), Combine::New, QRect(-50, -50, 100, 100));
    QSize seen;
    ASSERT_TRUE(ApplyMasked(picture, selection, [&](QImage& part) {
        seen = part.size();
        part.fill(0xff123456);
    }));
    EXPECT_EQ(seen, QSize(3, 3));
    for (int y = 0; y < 5; ++y)
        for (int x = 0; x < 6; ++x)
            EXPECT_EQ(picture.pixel(x, y), x < 3 && y >= 2 ? 0xff123456 : 0xffffffff) << x << ", " << y;

    // A selection beside the picture leaves it alone; a change of size is refused.
    selection.SetOrigin({40, 40});
    EXPECT_TRUE(ApplyMasked(picture, selection, [](QImage& part) { part.fill(0); }));
    selection.SetOrigin({0, 0});
    // The pixel (1, 1) now lies under the selection, so it would show a change that got through in
    // spite of the refusal.
    EXPECT_FALSE(ApplyMasked(picture, selection, [](QImage& part) { part = NewPicture(1, 1); }));
    EXPECT_EQ(picture.pixel(1, 1), 0xffffffff);
    // Unless the change minds the selection itself.
    const auto shrink = [](QImage& whole) { whole = CopyRect(whole, QRect(0, 0, 2, 1)); };
    EXPECT_TRUE(ApplyMasked(picture, selection, shrink, Scope::Unconfined));
    EXPECT_EQ(picture.size(), QSize(2, 1));
    EXPECT_FALSE(ApplyMasked(
        picture, selection, [](QImage& whole) { whole = {}; }, Scope::Unconfined));
}

// Where a change moves the edge of a cut-out, its colour must not run into that of empty pixels.
TEST(Masked, ACutOutThatIsFlippedKeepsItsColour) {
    QImage picture = NewPicture(100, 40);
    // Fills columns 0 to 59. The selection covers 30 to 79, so the flip brings its 20 empty
    // columns to the left.
    for (int i = 0; i < 60 * 40; ++i) picture.setPixel(i % 60, i / 60, qRgb(250, 200, 150));
    CObjSelect selection;
    selection.SelectRect({30, 0, 50, 40}, Combine::New, picture.rect());
    ASSERT_TRUE(selection.Feather(15));
    ASSERT_TRUE(ApplyMasked(picture, selection, [](QImage& part) { part = part.mirrored(true, false); }));
    int half = 0;
    for (int x = 0; x < 100; ++x) {
        const QRgb pixel = picture.pixel(x, 20);
        half += qAlpha(pixel) > 0 && qAlpha(pixel) < 255;
        EXPECT_TRUE(qAlpha(pixel) == 0 || qRed(pixel) > 240) << x;
    }
    // Without partly clear pixels the check of the colour would say nothing about a soft edge.
    EXPECT_GT(half, 5);
}

TEST(Masked, PaintFadesOutAndErasingToo) {
    EXPECT_EQ(MixPaintByMask(0, 0xffff0000, 255), 0xffff0000);
    EXPECT_EQ(MixPaintByMask(0, 0xffff0000, 192), qRgba(255, 0, 0, 128));
    EXPECT_EQ(MixPaintByMask(0, 0xffff0000, 128), 0u);
    EXPECT_EQ(MixPaintByMask(0xff000000, 0xffc80000, 192), qRgba(100, 0, 0, 255));
    // Erasing lowers the alpha by the weight, 255 - 128 = 127, and leaves the colour at full
    // strength.
    EXPECT_EQ(MixPaintByMask(0xffc86432, 0x00c86432, 192), qRgba(200, 100, 50, 127));
}

/*
 * The tests fix the exact integer results of the blend modes, first for single colours and then
 * for pictures. A single colour is blended from an upper and a lower one with a share t of the
 * lower, from 0 to 255. The picture tests use that function as their measure and add what only
 * pictures have: position, transparency, ranges, direction of writing and random scatter. Rounding
 * is part of what is tested, so a formula that is merely equal in theory can fail here.
 */
#include "core/blend/modes.h"

#include <gtest/gtest.h>

#include "core/base/random.h"
#include "core/blend/mode_functions.h"
#include "core/color/color_triple.h"
#include "core/color/hsv_line.h"
#include "core/picture/picture.h"

namespace {

QRgb Gray(int value) {
    return qRgb(value, value, value);
}

std::string Name(Blend mode) {
    return BlendLabel(mode).toStdString();
}

// The full result of every mode at the places where its formula bends.
TEST(BlendModes, FormulasOfOneChannel) {
    const struct {
        Blend mode;
        // The order is upper, lower, result. For PinLight 151 on 47, 2 * 151 - 255 = 47 meets the
        // lower value exactly. For Exclusion 255 on 255, 510 - 2 * 255 * 255 / 256 is 1.99, which
        // is cut to 1 and does not become 0.
        int upper, lower, result;
    } cases[] = {
        {Blend::Normal, 200, 100, 200},      {Blend::Darken, 200, 100, 100},
        {Blend::Multiply, 200, 100, 78},     {Blend::ColorBurn, 200, 100, 57},
        {Blend::ColorBurn, 128, 128, 1},     {Blend::ColorBurn, 255, 0, 0},
        {Blend::ColorBurn, 0, 254, 0},       {Blend::ColorBurn, 0, 255, 255},
        {Blend::LinearBurn, 200, 100, 45},   {Blend::LinearBurn, 100, 100, 0},
        {Blend::Lighten, 200, 100, 200},     {Blend::Screen, 128, 128, 191},
        {Blend::LinearDodge, 128, 100, 200}, {Blend::LinearDodge, 10, 250, 255},
        {Blend::LinearDodge, 255, 1, 255},   {Blend::LinearDodge, 255, 0, 0},
        {Blend::ColorDodge, 200, 100, 255},  {Blend::ColorDodge, 100, 100, 200},
        {Blend::Overlay, 0, 200, 0},         {Blend::Overlay, 128, 77, 77},
        {Blend::Overlay, 255, 100, 199},     {Blend::Overlay, 255, 200, 255},
        {Blend::SoftLight, 128, 77, 77},     {Blend::SoftLight, 255, 128, 191},
        {Blend::SoftLight, 0, 128, 64},      {Blend::SoftLight, 64, 128, 96},
        {Blend::SoftLight, 255, 64, 111},    {Blend::SoftLight, 255, 0, 0},
        {Blend::HardLight, 127, 200, 199},   {Blend::HardLight, 128, 200, 200},
        {Blend::HardLight, 128, 0, 1},       {Blend::HardLight, 255, 100, 255},
        {Blend::HardLight, 0, 200, 0},       {Blend::VividLight, 0, 200, 100},
        {Blend::VividLight, 127, 100, 99},   {Blend::VividLight, 128, 100, 100},
        {Blend::VividLight, 200, 50, 115},   {Blend::VividLight, 255, 0, 0},
        {Blend::VividLight, 255, 1, 255},    {Blend::LinearLight, 0, 200, 0},
        {Blend::LinearLight, 200, 50, 195},  {Blend::LinearLight, 128, 127, 128},
        {Blend::LinearLight, 127, 128, 127}, {Blend::PinLight, 200, 50, 145},
        {Blend::PinLight, 50, 200, 100},     {Blend::PinLight, 100, 150, 150},
        {Blend::PinLight, 151, 47, 47},      {Blend::PinLight, 255, 255, 255},
        {Blend::HardMix, 100, 155, 0},       {Blend::HardMix, 100, 156, 255},
        {Blend::Add, 200, 100, 255},         {Blend::Subtract, 16, 32, 0},
        {Blend::Subtract, 32, 16, 16},       {Blend::Difference, 60, 180, 120},
        {Blend::Exclusion, 100, 100, 121},   {Blend::Exclusion, 200, 200, 87},
        {Blend::Exclusion, 255, 255, 1},     {Blend::Exclusion, 255, 0, 255},
        {Blend::Divide, 0, 0, 255},          {Blend::Divide, 0, 200, 255},
        {Blend::Divide, 200, 100, 127},      {Blend::Divide, 255, 128, 128},
        {Blend::Divide, 1, 1, 255},
    };
    for (const auto& c : cases)
        EXPECT_EQ(BlendColor(c.mode, Gray(c.upper), Gray(c.lower), 0), Gray(c.result))
            << Name(c.mode) << ": " << c.upper << " on " << c.lower;
}

TEST(BlendModes, FormulasOfWholeColours) {
    const QRgb upper = qRgb(200, 60, 128), lower = qRgb(100, 180, 30);
    // Hue keeps the largest and smallest channel of the lower colour, 180 and 30. Luminosity
    // scales the lower colour to the largest channel of the upper: 100 * 200 / 180 = 111. Where
    // one side is grey it has no hue to give, so the lower colour stays. DarkerColor takes one of
    // the two colours whole; (200, 0, 0) counts as darker than grey 100, so its largest channel
    // doesn't decide.
    const struct {
        Blend mode;
        QRgb upper, lower, result;
    } cases[] = {
        {Blend::Multiply, upper, lower, qRgb(78, 42, 15)},
        {Blend::Screen, upper, lower, qRgb(221, 197, 142)},
        {Blend::Overlay, upper, lower, qRgb(156, 85, 30)},
        {Blend::HardLight, upper, lower, qRgb(188, 85, 30)},
        {Blend::Difference, upper, lower, qRgb(100, 120, 98)},
        {Blend::Divide, upper, lower, qRgb(127, 255, 59)},
        {Blend::Hue, upper, lower, qRgb(180, 30, 105)},
        {Blend::Luminosity, upper, lower, qRgb(111, 200, 33)},
        {Blend::Luminosity, Gray(0), lower, Gray(0)},
        {Blend::Saturation, Gray(90), lower, Gray(180)},
        {Blend::Hue, upper, Gray(90), Gray(90)},
        {Blend::Hue, Gray(90), lower, lower},
        {Blend::Saturation, upper, Gray(90), Gray(90)},
        {Blend::DarkerColor, qRgb(200, 0, 0), Gray(100), qRgb(200, 0, 0)},
        {Blend::DarkerColor, Gray(200), Gray(100), Gray(100)},
        {Blend::DarkerColor, Gray(200), qRgb(0, 0, 255), qRgb(0, 0, 255)},
        {Blend::LighterColor, qRgb(200, 0, 0), Gray(100), Gray(100)},
        {Blend::LighterColor, Gray(200), Gray(100), Gray(200)},
        {Blend::LighterColor, Gray(200), qRgb(100, 0, 0), Gray(200)},
    };
    for (const auto& c : cases) EXPECT_EQ(BlendColor(c.mode, c.upper, c.lower, 0), c.result) << Name(c.mode);
}

// For all pairs of greys; and each has a colour that changes nothing.
TEST(BlendModes, DarkenAndLightenAsTheyAreCalled) {
    using enum Blend;
    const struct {
        std::vector<Blend> modes;
        // An upper grey up to this value must not lighten, and one from it on must not darken. At
        // the value itself both hold, so nothing changes. With 255 the group can only darken, with
        // 0 only lighten.
        int neutral;
    } groups[] = {{{Darken, Multiply, ColorBurn, LinearBurn, DarkerColor}, 255},
                  {{Lighten, Screen, ColorDodge, LinearDodge, LighterColor}, 0},
                  {{Overlay, SoftLight}, 128}};
    for (const auto& [modes, neutral] : groups) {
        for (const Blend mode : modes) {
            // Misses are counted, since a check of its own for each of the 65536 pairs would flood
            // the output.
            int wrong = 0;
            for (int s = 0; s < 256; ++s) {
                for (int d = 0; d < 256; ++d) {
                    const int m = qRed(BlendColor(mode, Gray(s), Gray(d), 0));
                    wrong += (s <= neutral && m > d) || (s >= neutral && m < d);
                    // A lighter lower grey must not give a darker result, or a smooth gradient
                    // would turn back on itself.
                    wrong += d > 0 && m < qRed(BlendColor(mode, Gray(s), Gray(d - 1), 0));
                }
            }
            EXPECT_EQ(wrong, 0) << Name(mode);
        }
    }
}

TEST(BlendModes, ShareOfTheLowerColour) {
    // Truncated towards the result, except where the sum is truncated.
    EXPECT_EQ(BlendColor(Blend::Lighten, Gray(100), Gray(99), 128), Gray(100));
    // The way back from the result is cut: 100 * 128 / 255 = 50.2 becomes 50, and 200 - 50 = 150.
    EXPECT_EQ(BlendColor(Blend::Lighten, Gray(200), Gray(100), 128), Gray(150));
    EXPECT_EQ(BlendColor(Blend::VividLight, Gray(129), Gray(99), 128), Gray(99));
    // Here the sum is cut: (200 * 128 + 100 * 127) / 255 = 150.2 becomes 150. The other way would
    // give 200 - 49 = 151.
    EXPECT_EQ(BlendColor(Blend::Normal, Gray(200), Gray(100), 127), Gray(150));

    const QRgb lower = qRgba(12, 130, 251, 77);
    for (const Blend mode : ModesOf(ModeList::Apply)) {
        // With the full share the lower colour must come back bit for bit, even from modes that go
        // through hue. Its alpha stays 77 at the other end too; the upper alpha of 3 is not taken
        // over.
        EXPECT_EQ(BlendColor(mode, qRgba(200, 60, 128, 3), lower, 255), lower) << Name(mode);
        EXPECT_EQ(qAlpha(BlendColor(mode, qRgba(200, 60, 128, 3), lower, 0)), 77) << Name(mode);
    }
}

TEST(BlendModes, RowsOfTheLists) {
    EXPECT_EQ(ModesOf(ModeList::Pixel).size(), 30u);
    EXPECT_EQ(ModesOf(ModeList::PixelShort).size(), 27u);
    EXPECT_EQ(ModesOf(ModeList::WithDissolve).size(), 31u);
    EXPECT_EQ(ModesOf(ModeList::Apply).size(), 34u);
    // A row before the first or after the last counts as the normal mode: -1 and 30 in the list of
    // 30, and 27 in the list of 27.
    const struct {
        ModeList list;
        int row;
        QStringView label;
    } cases[] = {
        {ModeList::Pixel, 0, u"正常"},        {ModeList::Pixel, 1, u"变暗"},
        {ModeList::Pixel, 11, u"线性减淡"},   {ModeList::Pixel, 26, u"划分"},
        {ModeList::Pixel, 29, u"明度交换"},   {ModeList::Pixel, 30, u"正常"},
        {ModeList::Pixel, -1, u"正常"},       {ModeList::PixelShort, 26, u"划分"},
        {ModeList::PixelShort, 27, u"正常"},  {ModeList::WithDissolve, 1, u"溶解"},
        {ModeList::WithDissolve, 8, u"变亮"}, {ModeList::WithDissolve, 30, u"明度交换"},
        {ModeList::Apply, 7, u"混合加深"},    {ModeList::Apply, 14, u"混合变亮"},
        {ModeList::Apply, 22, u"实色混合"},   {ModeList::Apply, 33, u"明度交换"},
    };
    for (const auto& c : cases) EXPECT_EQ(BlendLabel(ModeAt(c.list, c.row)), c.label) << "row " << c.row;

    // The list for calculations has words of its own.
    const struct {
        int row;
        QStringView label;
    } texts[] = {{0, u"无"},    {1, u"仅不透明度"}, {2, u"变暗"}, {12, u"线性减淡—添加"},
                 {25, u"减去"}, {34, u""}};
    // Row 34 is one past the end, and here it gives an empty text, not the label of the normal
    // mode.
    for (const auto& t : texts) EXPECT_EQ(BlendLabel(ModeList::Apply, t.row), t.label) << t.row;
    EXPECT_EQ(BlendLabel(ModeList::Pixel, 23), u"相减");

    const QRgb upper = qRgb(16, 32, 48), lower = qRgba(32, 48, 64, 9);
    // These numbers hand the lower colour back unchanged. The upper colour is darker in all
    // channels, so darkening would show.
    for (const int row : {-1, 0, 1, 7, 13, 21, 30}) EXPECT_EQ(BlendPixel(row, upper, lower, 0), lower) << row;
    EXPECT_EQ(BlendPixel(23, upper, lower, 0), qRgba(0, 0, 0, 9));
    // With the colours swapped the difference is 16 in all channels, where the line above was cut
    // off at 0.
    EXPECT_EQ(BlendPixel(23, lower, upper, 0), Gray(16));
    EXPECT_EQ(BlendPixel(10, upper, lower, 0), BlendPixel(22, upper, lower, 0));
}

// Hues are worked out for many pixels at once, with the same results as for one.
TEST(HsvLine, AgreesWithSingleColours) {
    QRgb colors[kLine];
    int wrong = 0;
    for (int r = 0; r < 256; r += 3) {
        for (int g = 0; g < 256; ++g) {
            // Blue goes up in twos within a line, and the parity of red decides whether it is odd
            // or even. As red goes up in threes, both kinds are covered.
            for (int i = 0; i < kLine; ++i) colors[i] = qRgb(r, g, 2 * i + (r & 1));
            const HsvLine line(colors, kLine);
            for (int i = 0; i < kLine; ++i) {
                const CColorTriple hsv = CColorTriple::Of(colors[i]).RgbToHsv();
                // The triple holds hue, saturation and value in its fields r, g and b after the
                // conversion.
                wrong += hsv.r != line.hue[i] || hsv.g != line.saturation[i] || hsv.b != line.value[i];
            }
        }
    }
    EXPECT_EQ(wrong, 0);

    int hue[kLine], saturation[kLine], value[kLine];
    // Hue 360 is included, so the end of the circle has to agree as well as its beginning.
    for (int h = 0; h <= 360; ++h) {
        for (int s = 0; s < 256; s += 3) {
            for (int i = 0; i < kLine; ++i) hue[i] = h, saturation[i] = s, value[i] = 2 * i + (h + s) % 2;
            HsvToColors(hue, saturation, value, colors, kLine);
            for (int i = 0; i < kLine; ++i)
                wrong += colors[i] != CColorTriple{h, s, value[i]}.HsvToRgb().ToRgb(0);
        }
    }
    EXPECT_EQ(wrong, 0);
}

// Every mode does to a picture what it does to a single colour. The reds are all pairs that there are.
TEST(BlendImages, AgreesWithSingleColours) {
    constexpr int kSide = 256;
    Random colors(7);
    QImage upper = NewPicture(kSide, kSide), lower = NewPicture(kSide, kSide);
    // The upper red is x and the lower red is y, which covers all 256 * 256 pairs. Alpha is at
    // least 1, because pixels with alpha 0 are skipped and would differ from the single colour.
    for (QImage* picture : {&upper, &lower})
        for (int y = 0; y < kSide; ++y)
            for (int x = 0; x < kSide; ++x)
                picture->setPixel(x, y,
                                  qRgba(picture == &upper ? x : y, colors.Below(256), colors.Below(256),
                                        1 + colors.Below(255)));
    for (const Blend mode : ModesOf(ModeList::Pixel)) {
        for (const int t : {0, 100, 255}) {
            // The lower picture is needed again for the comparison, so a copy takes the result.
            QImage result = lower;
            BlendPlacement placement;
            placement.t = t;
            BlendImages(mode, upper, result, placement, colors);
            int wrong = 0;
            for (int y = 0; y < kSide; ++y)
                for (int x = 0; x < kSide; ++x)
                    wrong += result.pixel(x, y) != BlendColor(mode, upper.pixel(x, y), lower.pixel(x, y), t);
            EXPECT_EQ(wrong, 0) << Name(mode) << " at " << t;
        }
    }
}

TEST(BlendImages, BothWaysAtTheEndsOfTheRange) {
    for (const bool writeToLower : {true, false}) {
        QImage upper = NewPicture(1, 1, qRgba(200, 60, 128, 50)),
               lower = NewPicture(1, 1, qRgba(100, 180, 30, 90));
        BlendMultiply(upper, lower, {.t = 255, .writeToLower = writeToLower});
        // Writing to the upper picture puts the result there with the upper alpha, 50. At t = 255
        // that result is the lower colour, whichever picture receives it.
        EXPECT_EQ(upper.pixel(0, 0), writeToLower ? qRgba(200, 60, 128, 50) : qRgba(100, 180, 30, 50));
        EXPECT_EQ(lower.pixel(0, 0), qRgba(100, 180, 30, 90));
    }
    // This is the dividing formula: 100 * 256 / (256 - 100) = 164.1.
    EXPECT_EQ(BlendDodgePixel(Gray(100), Gray(100)), Gray(164));
    EXPECT_EQ(BlendAddPixel(Gray(100), Gray(100), 255), Gray(100));
}

TEST(BlendLayer, GoesByTheNumbersOfTheLayerModes) {
    const QRgb upper = qRgba(200, 60, 128, 50), lower = qRgba(100, 180, 30, 90);
    const auto blend = [&](int number, double opacity) {
        // The pictures differ in size on purpose. The upper one is 5 high and the lower 9, so rows
        // 4 to 8 are covered and row 3 is the last one above.
        QImage from = NewPicture(3, 5, upper), to = NewPicture(2, 9, lower);
        Random random;
        BlendLayerByModeNumber(number, from, to, opacity, random);
        EXPECT_EQ(to.pixel(0, 3), lower);  // above the upper picture, which stands at the bottom
        EXPECT_EQ(to.pixel(0, 4), to.pixel(1, 8));
        return to.pixel(0, 4);
    };
    // These numbers stand for no blending, so the layer must leave the picture alone even at full
    // opacity.
    for (const int none : {-1, 0, 2, 9, 15, 26, 30, 34}) EXPECT_EQ(blend(none, 100), lower) << none;
    const struct {
        int number;
        double opacity;
        QRgb result;
    } cases[] = {
        {1, 100, qRgba(199, 61, 127, 90)},  // 254 of 255 parts
        {1, 0, lower},
        {3, 100, qRgba(100, 60, 30, 90)},
        {4, 100, qRgba(78, 42, 15, 90)},
        {4, 50, qRgba(88, 110, 22, 90)},
        {4, 0, lower},
        {12, 100, qRgba(255, 240, 158, 90)},
        {24, 100, qRgba(255, 240, 158, 90)},
        {25, 100, qRgba(100, 0, 98, 90)},
        {33, 100, qRgba(111, 200, 33, 90)},
    };
    for (const auto& c : cases)
        EXPECT_EQ(blend(c.number, c.opacity), c.result) << c.number << " at " << c.opacity;
}

TEST(BlendImages, TouchesTheOverlapAlone) {
    Random random;
    for (const bool writeToLower : {true, false}) {
        // The offset is where the lower picture's corner lies on the upper one. The four cases
        // overlap at a corner, at the left edge, in full and not at all.
        for (const QPoint offset : {QPoint(8, 8), QPoint(-2, 0), QPoint(3, 2), QPoint(10, 0)}) {
            QImage upper = NewPicture(10, 10), lower = NewPicture(4, 4, qRgba(0, 0, 0, 200));
            // The reds run from 1 to 100 without repeating, so a pixel read from the wrong place
            // shows. None is 0, so adding one to black is visible too.
            for (int y = 0; y < 10; ++y)
                for (int x = 0; x < 10; ++x) upper.setPixel(x, y, qRgba(10 * y + x + 1, 0, 0, 100));
            const QImage upperBefore = upper, lowerBefore = lower;
            BlendPlacement placement;
            placement.offset = offset;
            placement.writeToLower = writeToLower;
            // On black, adding gives the upper red itself and multiplying gives 0, which makes the
            // expected value plain in both directions.
            BlendImages(writeToLower ? Blend::Add : Blend::Multiply, upper, lower, placement, random);
            for (int y = 0; y < 4; ++y) {
                for (int x = 0; x < 4; ++x) {
                    const QPoint over = offset + QPoint(x, y);
                    if (!upper.rect().contains(over)) {
                        EXPECT_EQ(lower.pixel(x, y), lowerBefore.pixel(x, y));
                    } else if (writeToLower) {
                        EXPECT_EQ(lower.pixel(x, y), qRgba(10 * over.y() + over.x() + 1, 0, 0, 200));
                    } else {
                        EXPECT_EQ(upper.pixel(over), qRgba(0, 0, 0, 100));
                        // What has been checked is put back, so that the comparison after the
                        // loops finds a change made anywhere outside the overlap.
                        upper.setPixel(over, upperBefore.pixel(over));
                    }
                }
            }
            EXPECT_EQ(upper, upperBefore);
            if (!writeToLower) {
                EXPECT_EQ(lower, lowerBefore);
            }
        }
    }
}

TEST(BlendImages, SkipsTransparentPixelsAndThoseOutOfRange) {
    const struct {
        QRgb upper, lower;
        bool blended;
    } cases[] = {
        {qRgba(127, 3, 0, 1), qRgba(50, 0, 0, 1), true},
        {qRgba(128, 3, 0, 255), qRgba(50, 0, 0, 255), false},
        {qRgba(9, 3, 0, 255), qRgba(49, 0, 0, 255), false},
        {qRgba(9, 3, 0, 0), qRgba(50, 0, 0, 255), false},
        {qRgba(9, 3, 0, 255), qRgba(50, 0, 0, 0), false},
    };
    Random random;
    for (const auto& c : cases) {
        QImage upper = NewPicture(1, 1, c.upper), lower = NewPicture(1, 1, c.lower);
        BlendPlacement placement;
        placement.upperHigh = 127;
        placement.lowerLow = 50;
        BlendImages(Blend::Normal, upper, lower, placement, random);
        // The colour comes from the upper pixel and the alpha from the lower one.
        const QRgb wanted = (c.upper & 0xffffff) | (c.lower & 0xff000000);
        EXPECT_EQ(lower.pixel(0, 0), c.blended ? wanted : c.lower);
    }
}

TEST(BlendImages, BlendsAPictureWithItself) {
    Random random;
    QImage picture = NewPicture(5, 1);
    for (int x = 0; x < 5; ++x) picture.setPixel(x, 0, qRgba(40 * x + 10, 0, 0, x == 1 ? 0 : 60));
    // This copy is taken before the picture is changed below.
    QImage shifted = picture;
    BlendImages(Blend::Add, picture, picture, {}, random);
    // The reds are 10, 50, 90, 130 and 170. The second pixel is transparent and stays 50; the last
    // two pass 255 and are cut off.
    const int doubled[] = {20, 50, 180, 255, 255};
    for (int x = 0; x < 5; ++x) EXPECT_EQ(picture.pixel(x, 0), qRgba(doubled[x], 0, 0, x == 1 ? 0 : 60));

    BlendPlacement placement;
    placement.offset = {-1, 0};  // pixel x takes what was at x - 1
    BlendImages(Blend::Normal, shifted, shifted, placement, random);
    // The source must be read as it was before the blend: pixel 4 gets the old 130 of pixel 3, not
    // the 90 just written there. Pixel 0 has no source, pixel 1 is transparent, and pixel 2 would
    // take from the transparent one, so these three stay.
    const int moved[] = {10, 50, 90, 90, 130};
    for (int x = 0; x < 5; ++x) EXPECT_EQ(qRed(shifted.pixel(x, 0)), moved[x]) << x;
}

TEST(BlendImages, DissolveTakesNeighbours) {
    constexpr int kSide = 40;
    QImage upper = NewPicture(kSide, kSide), lower = NewPicture(kSide, kSide, qRgba(0, 0, 0, 90));
    for (int y = 0; y < kSide; ++y)
        for (int x = 0; x < kSide; ++x) upper.setPixel(x, y, qRgba(x, y, 0, 255));
    lower.setPixel(0, 0, 0);
    QImage first = lower, second = lower, later = lower;
    Random one(5), same(5);
    BlendImages(Blend::Dissolve, upper, first, {}, one);
    BlendImages(Blend::Dissolve, upper, second, {}, same);
    // The second run goes on with the same generator, so it has to scatter differently from the
    // first.
    BlendImages(Blend::Dissolve, upper, later, {}, same);
    EXPECT_EQ(first, second);
    EXPECT_NE(first, later);
    int moved = 0;
    for (int y = 0; y < kSide; ++y) {
        for (int x = 0; x < kSide; ++x) {
            const QRgb c = first.pixel(x, y);
            ASSERT_LE(std::abs(qRed(c) - x), 1);
            ASSERT_LE(std::abs(qGreen(c) - y), 1);
            ASSERT_EQ(qAlpha(c), x == 0 && y == 0 ? 0 : 90);
            moved += qRed(c) != x || qGreen(c) != y;
        }
    }
    // If all nine places of the neighbourhood were equally likely, about one pixel in nine would
    // stay, so half is a generous limit.
    EXPECT_GT(moved, kSide * kSide / 2);

    // Without a share of its own, the upper picture changes nothing, as in every mode.
    QImage places = upper, still = upper;
    BlendDissolve(lower, places, {.t = 255}, one);
    // Both pictures are the same here, but a scatter of 2 would still show as moved pixels.
    BlendDissolve(upper, still, {.scatter = 2}, one);
    EXPECT_EQ(places, upper);
    EXPECT_EQ(still, upper);
}

TEST(BlendImages, MixedModes) {
    Random random;
    // The black point follows from the upper colours: 131 for two pixels of this grey, 127 for a single one.
    const struct { int pixels, result; } burns[] = {{2, 0}, {1, 0}};
    for (const auto& c : burns) {
        QImage upper = NewPicture(c.pixels, 1, Gray(100)), lower = NewPicture(c.pixels + 2, 1, Gray(200));
        BlendImages(Blend::MixBurn, upper, lower, {}, random);
        EXPECT_EQ(lower.pixel(0, 0), Gray(c.result));
        const int black = c.pixels == 2 ? 131 : 127;
        // These columns lie beyond the upper picture, and yet they change: this mode also
        // stretches the levels of the whole lower picture from the black point. For 131, (200 -
        // 131) * 255 / (255 - 131) = 141.
        EXPECT_EQ(lower.pixel(c.pixels, 0), Gray((200 - black) * 255 / (255 - black)));
    }
    // It goes by the opacity.
    for (const auto& [t, black] : {std::pair(252, 1), {128, 65}, {0, 131}}) {
        QImage upper = NewPicture(2, 1, Gray(100)), lower = NewPicture(4, 1, Gray(200));
        BlendImages(Blend::MixBurn, upper, lower, {.t = t}, random);
        EXPECT_EQ(lower.pixel(2, 0), Gray((200 - black) * 255 / (255 - black))) << t;
    }
    QImage upper = NewPicture(1, 1, qRgba(9, 9, 9, 0)), lower = NewPicture(3, 1, Gray(200));
    BlendImages(Blend::MixBurn, upper, lower, {}, random);
    // A transparent upper pixel doesn't count towards the black point, so the levels are not
    // stretched.
    EXPECT_EQ(lower.pixel(2, 0), Gray(200));

    upper = NewPicture(1, 1, qRgb(255, 0, 0));
    lower = NewPicture(1, 1, qRgba(90, 90, 90, 8));
    BlendImages(Blend::MixLighten, upper, lower, {}, random);
    // A grey lower pixel comes through this mode unchanged, along with its low alpha.
    EXPECT_EQ(lower.pixel(0, 0), qRgba(90, 90, 90, 8));
    lower = NewPicture(1, 1, qRgb(0, 0, 200));
    BlendImages(Blend::MixLighten, upper, lower, {}, random);
    EXPECT_EQ(lower.pixel(0, 0), qRgb(200, 0, 160));
}

}  // namespace

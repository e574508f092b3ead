/*
 * Checks that the channels of a one-pixel picture can be put together anew in another model, that
 * a deleted channel turns into blank paper, and that duotone inks mix by order. The picture calls
 * work in place, so a fresh picture is built for each case. Expected inks are taken from
 * LookupPunColor instead of fixed numbers and so follow that conversion. The alpha of 7 belongs to
 * the compared colours and has to survive.
 */
#include "core/color/channel_merge.h"

#include <gtest/gtest.h>

#include "core/color/duotone.h"
#include "core/color/pun_color.h"
#include "core/pictures.h"

namespace {

const QRgb kColor = qRgba(200, 100, 50, 7);

QRgb Seen(int red, int green, int blue) {
    return qRgba(red, green, blue, qAlpha(kColor));
}

}  // namespace

TEST(ChannelMerge, EachModelFillsItsPlaces) {
    using enum MergeModel;
    const InkAmounts ink = LookupPunColor(kColor);
    // In the Hsb case its red, green and blue act as hue 0, saturation 255 and brightness 90,
    // which is why the pixel must become (90, 0, 0).
    const MergeSource added{5, PictureOf({qRgb(0, 255, 90)})};
    const struct {
        ColorMode mode;
        MergeModel model;
        std::array<MergeSource, 3> sources;
        QRgb result;
    } cases[] = {
        {ColorMode::Rgb, Rgb, {MergeSource{1}, {2}, {3}}, kColor},
        {ColorMode::Rgb, Rgb, {MergeSource{3}, {1}, {2}}, Seen(50, 200, 100)},
        {ColorMode::Rgb, Rgb, {MergeSource{1}, added, {3}}, Seen(200, 255, 50)},
        {ColorMode::Rgb, Hsb, {added, added, added}, Seen(90, 0, 0)},
        {ColorMode::Cmyk, Rgb, {MergeSource{4}, {1}, added}, Seen(255 - ink.k, 255 - ink.c, 255)},
        {ColorMode::Cmyk, Cmyk, {MergeSource{1}, {2}, added}, kColor},
        {ColorMode::Cmyk, Cmyk, {MergeSource{3}, {4}, {3}}, Seen(255 - ink.y, 255 - ink.k, 50)},
        {ColorMode::Cmyk, Multichannel, {MergeSource{3}, {4}, {3}}, Seen(255 - ink.y, 100, 50)},
    };
    for (const auto& c : cases) {
        QImage picture = PictureOf({kColor});
        MergeChannels(picture, c.mode, c.model, c.sources);
        EXPECT_EQ(picture.pixel(0, 0), c.result) << &c - cases;
    }
}

TEST(ChannelMerge, LightsBecomeInksOneAfterTheOther) {
    QImage picture = PictureOf({kColor});
    MergeChannels(picture, ColorMode::Rgb, MergeModel::Cmyk, {MergeSource{1}, {2}, {3}});
    const InkAmounts first = LookupPunColor(kColor);
    const int red = std::max(0, 255 - first.c - first.k);
    // The new red enters the second lookup beside the old green and blue, so filling the places in
    // another order would give other numbers.
    const InkAmounts second = LookupPunColor(red, 100, 50);
    EXPECT_EQ(qRed(picture.pixel(0, 0)), red);
    EXPECT_EQ(qGreen(picture.pixel(0, 0)), std::max(0, 255 - second.m - second.k));
}

TEST(ChannelMerge, ADeletedChannelLeavesPaper) {
    const auto without = [](QRgb color, ColorMode mode, int row) {
        QImage picture = PictureOf({color});
        RemoveColorChannel(picture, mode, row);
        return picture.pixel(0, 0);
    };
    const InkAmounts ink = LookupPunColor(kColor);
    EXPECT_EQ(without(kColor, ColorMode::Rgb, 2), Seen(255 - ink.c, 255, 255 - ink.y));
    EXPECT_EQ(without(kColor, ColorMode::Cmyk, 1), Seen(255, 100, 50));
    EXPECT_EQ(without(kColor, ColorMode::Multichannel, 3), Seen(200, 100, 255));
    // The floor climbs with the ramp: level 0 must give at least 50, and if it gives 60, level 1
    // may not fall below 60. Greys so keep their order once the black is gone.
    int darker = 50;  // black gets lighter than this
    for (int level = 0; level < 256; ++level) {
        const QRgb grey = without(Seen(level, level, level), ColorMode::Cmyk, 4);
        EXPECT_TRUE(qIsGray(grey));
        EXPECT_GE(qRed(grey), std::max(level, darker)) << level;
        darker = qRed(grey);
    }
}

TEST(Duotone, InksMixInTheirOrder) {
    const QRgb red = qRgb(255, 0, 0), blue = qRgb(0, 0, 255), black = qRgb(0, 0, 0), faint = qRgb(1, 1, 1);
    // The last ink weighs as much as the mix before it: black halves 128 to 64, where an even mean
    // of three would leave a red of 85.
    const std::pair<std::vector<QRgb>, QRgb> cases[] = {{{red}, red},
                                                        {{red, blue}, qRgb(128, 0, 127)},
                                                        {{red, blue, black}, qRgb(64, 0, 63)},
                                                        {{faint, black}, faint}};
    for (const auto& [inks, mix] : cases) EXPECT_EQ(MixInks(inks), mix);
}

/*
 * Follows a channel out of a picture and back: ChannelPicture shows it in its own colour, the
 * shown picture is edited, and MergeChannel writes the edit into the original. A light channel is
 * replaced outright, while an ink channel scales the colour below it by how much more or less
 * light passes. The two calls have to agree, since an unedited ink must come back without a
 * change. Row 0 is the whole picture, so channels count from 1.
 */
#include "core/color/channels.h"

#include <gtest/gtest.h>

#include "core/color/pun_color.h"
#include "core/pictures.h"

namespace {

QRgb At(const QImage& picture, int x) {
    return ReadRows(picture)[0][x];
}

}  // namespace

TEST(Channels, EachChannelShowsInItsOwnColour) {
    const QRgb color = qRgba(200, 100, 50, 7);
    const QImage picture = PictureOf({color});
    const InkAmounts ink = LookupPunColor(color);
    // Ink and black together can exceed 255: 200 and 100 would leave -45, which has to show as 0.
    const auto left = [](int value) { return std::max(0, value); };
    // Light channels are shown on black, inks on white paper. In Cmyk the black is taken off a
    // coloured ink's light as well, in Multichannel it is not.
    const struct {
        ColorMode mode;
        int row;
        QRgb shown;
    } cases[] = {
        {ColorMode::Rgb, 1, qRgba(200, 0, 0, 7)},
        {ColorMode::Rgb, 2, qRgba(0, 100, 0, 7)},
        {ColorMode::Rgb, 3, qRgba(0, 0, 50, 7)},
        {ColorMode::Cmyk, 1, qRgba(left(255 - ink.c - ink.k), 255, 255, 7)},
        {ColorMode::Cmyk, 2, qRgba(255, left(255 - ink.m - ink.k), 255, 7)},
        {ColorMode::Cmyk, 3, qRgba(255, 255, left(255 - ink.y - ink.k), 7)},
        {ColorMode::Cmyk, 4, qRgba(255 - ink.k, 255 - ink.k, 255 - ink.k, 7)},
        {ColorMode::Multichannel, 1, qRgba(255 - ink.c, 255, 255, 7)},
        {ColorMode::Multichannel, 3, qRgba(255, 255, 255 - ink.y, 7)},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(ChannelNames(c.mode).value(c.row).toStdString());
        EXPECT_EQ(At(ChannelPicture(picture, c.mode, c.row), 0), c.shown);
    }
    EXPECT_EQ(ChannelPicture(picture, ColorMode::Cmyk, 0), picture);
    // A null picture is the answer when the mode has no such channel, be it Gray or a row past the
    // last one.
    EXPECT_TRUE(ChannelPicture(picture, ColorMode::Gray, 1).isNull());
    EXPECT_TRUE(ChannelPicture(picture, ColorMode::Rgb, 4).isNull());
}

TEST(Channels, AnEditedChannelOfLightReplacesOnlyItself) {
    QImage picture = PictureOf({qRgba(10, 20, 30, 40), qRgb(1, 2, 3)});
    // The alpha comes from the picture alone: 40 stays although the edit is opaque there, and the
    // green of the transparent second pixel still counts.
    ASSERT_TRUE(MergeChannel(picture, ColorMode::Rgb, 2, PictureOf({qRgb(0, 99, 0), qRgba(0, 2, 0, 0)})));
    EXPECT_EQ(At(picture, 0), qRgba(10, 99, 30, 40));
    EXPECT_EQ(At(picture, 1), qRgb(1, 2, 3));
}

TEST(Channels, AnInkChannelThatWasNotEditedChangesNothing) {
    QImage picture = NewPicture(64, 64);
    const Rows rows = WriteRows(picture);
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x) rows[y][x] = qRgba(x * 4, y * 4, (x * y) % 256, x + y);
    for (const ColorMode mode : {ColorMode::Cmyk, ColorMode::Multichannel}) {
        // Starts at 1 because row 0 is no single ink and cannot be merged.
        for (int row = 1; row < ChannelNames(mode).size(); ++row) {
            QImage merged = picture;
            ASSERT_TRUE(MergeChannel(merged, mode, row, ChannelPicture(picture, mode, row)));
            // Equality is exact, so rounding on the way to the inks and back may not shift a
            // value.
            EXPECT_EQ(merged, picture);
        }
    }
}

// The light an ink lets through goes from `before` to half of it, to a little more, and to its double.
TEST(Channels, AnEditedInkScalesTheColourBelowIt) {
    const QRgb color = qRgba(150, 140, 130, 9);
    const InkAmounts ink = LookupPunColor(color);
    const struct {
        ColorMode mode;
        int row;
        int before;
        bool red, green, blue;
    } cases[] = {
        {ColorMode::Cmyk, 1, 255 - ink.c - ink.k, true, false, false},
        {ColorMode::Cmyk, 2, 255 - ink.m - ink.k, false, true, false},
        {ColorMode::Cmyk, 3, 255 - ink.y - ink.k, false, false, true},
        {ColorMode::Cmyk, 4, 255 - ink.k, true, true, true},
        {ColorMode::Multichannel, 2, 255 - ink.m, false, true, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(ChannelNames(c.mode).value(c.row).toStdString());
        // The value is a divisor below, so it must not be 0.
        ASSERT_GT(c.before, 20);
        QImage picture = PictureOf({color, color, color});
        const auto gray = [](int v) { return qRgb(v, v, v); };
        const int more = std::min(255, c.before + 10);
        // Doubling fits only up to 127. Above that the third pixel is handed in unedited and must
        // keep its colour.
        const bool canDouble = 2 * c.before <= 255;
        const QImage edited = PictureOf({gray(0), gray(more), gray(canDouble ? 2 * c.before : c.before)});
        ASSERT_TRUE(MergeChannel(picture, c.mode, c.row, edited));
        // If 100 becomes 110, a touched 150 grows by a tenth to 165. The cast drops the fraction,
        // and the merge must do the same.
        const auto brighter = [&](bool touched, int v) {
            return touched ? static_cast<int>(v + v * (double(more - c.before) / c.before)) : v;
        };
        EXPECT_EQ(At(picture, 0), qRgba(c.red ? 0 : 150, c.green ? 0 : 140, c.blue ? 0 : 130, 9));
        EXPECT_EQ(At(picture, 1),
                  qRgba(std::min(255, brighter(c.red, 150)), std::min(255, brighter(c.green, 140)),
                        std::min(255, brighter(c.blue, 130)), 9));
        // Twice 150 is 300, which has to stop at 255.
        EXPECT_EQ(qRed(At(picture, 2)), c.red && canDouble ? 255 : 150);
    }
}

// Also in the shadows, where the inks let no light through.
TEST(Channels, AnEditedInkLeavesARampSmooth) {
    QImage ramp = NewPicture(256, 1);
    for (int x = 0; x < 256; ++x) ramp.setPixel(x, 0, qRgb(x, x, x));
    for (const int more : {5, 40, 255, -40}) {
        QImage edited = ChannelPicture(ramp, ColorMode::Cmyk, 1), merged = ramp;
        // Cyan shows in red alone, so the edit moves red and leaves the others at the 255 of
        // paper.
        for (int x = 0; x < 256; ++x)
            edited.setPixel(x, 0, qRgb(std::clamp(qRed(At(edited, x)) + more, 0, 255), 255, 255));
        ASSERT_TRUE(MergeChannel(merged, ColorMode::Cmyk, 1, edited));
        for (int x = 1; x < 256; ++x) {
            // Near black the light before the edit is close to 0, and a bare ratio would tear
            // neighbouring greys apart. A step may be 6 at most, and a level may no more than
            // double: level 3 ends at 6 or below even when 255 is added.
            ASSERT_NEAR(qRed(At(merged, x)), qRed(At(merged, x - 1)), 6) << x << " by " << more;
            ASSERT_LE(qRed(At(merged, x)), 2 * x);
        }
        if (more > 0) {
            EXPECT_GT(qRed(At(merged, 60)), 60);
        }
    }
}

TEST(Channels, WhatDoesNotFitIsRefused) {
    QImage picture = PictureOf({qRgb(1, 2, 3)});
    EXPECT_FALSE(MergeChannel(picture, ColorMode::Rgb, 0, picture));
    EXPECT_FALSE(MergeChannel(picture, ColorMode::Gray, 1, picture));
    EXPECT_FALSE(MergeChannel(picture, ColorMode::Rgb, 1, NewPicture(2, 1)));
    // A refused merge must leave the pixel as it was.
    EXPECT_EQ(At(picture, 0), qRgb(1, 2, 3));
}

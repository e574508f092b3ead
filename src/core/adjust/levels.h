#pragma once

#include <optional>

#include "core/picture/pixel_pass.h"

// Levels of one colour channel: what is `black` or darker becomes 0, what is `white` or lighter 255. The
// output points press softly: the ends move a part of the way towards them. As made, it changes nothing.
struct ChannelLevels {
    int black = 0;
    int white = 255;  // the same as `black`: the channel stays as it is
    int outputBlack = 0;
    int outputWhite = 255;
    double gain = 1.0;
    // Before the points: a gain that takes out a colour cast, and the level that stays where it is.
    double castGain = 1.0;
    int castPivot = 0;
};

struct LevelsOptions {
    LevelsOptions() = default;
    explicit LevelsOptions(const ChannelLevels& all) : red(all), green(all), blue(all) {}

    ChannelLevels red;
    ChannelLevels green;
    ChannelLevels blue;
};

// Sets the gains that come first so that the points make a colour grey: each channel is led to where all
// three meet behind them. The points may cut a channel off; what it would be goes on beyond them. The black
// stays where it is, or a white that was picked, if it is the better hold or the only one.
void TakeOutCast(QRgb grey, LevelsOptions& options, QRgb black, QRgb white);

// A level after that gain.
int WithoutCast(int level, const ChannelLevels& levels);

ByteTable LevelsTable(const ChannelLevels& levels);
void ApplyLevels(QImage& picture, const LevelsOptions& options);

// What the user sets in 色阶. As made, it changes nothing.
struct LevelsSettings {
    enum Channel { kAll, kRed, kGreen, kBlue };

    int channel = kAll;
    int black = 0;
    int white = 255;
    double midpoint = 0.5;  // between the two; its distance from the middle shifts them both
    int outputBlack = 0;
    int outputWhite = 255;
    // Picked colours: the first is added to the black point, the last limits the white point, and the
    // one between them becomes grey.
    QRgb blackColor = qRgb(0, 0, 0);
    std::optional<QRgb> greyColor = {};
    QRgb whiteColor = qRgb(255, 255, 255);

    LevelsOptions Options() const;
};

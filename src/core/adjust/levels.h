#pragma once

#include <cmath>
#include <optional>

#include "core/picture/pixel_pass.h"

// Takes a colour cast out of a channel: levels move away from `pivot` or towards it.
struct CastGain {
    double gain = 1.0;
    int pivot = 0;
};

// Levels of one colour channel: what is `black` or darker becomes 0, what is `white` or lighter 255. The
// output points press softly: the ends move a part of the way towards them. As made, it changes nothing.
struct ChannelLevels {
    int black = 0;
    int white = 255;  // the same as `black`: the channel stays as it is
    int outputBlack = 0;
    int outputWhite = 255;
    double gain = 1.0;
    // A colour cast is taken out before the points, in two ways: the black stays where it is, or the white.
    // `whiteShare` is how much the second one counts.
    CastGain aroundBlack;
    CastGain aroundWhite;
    double whiteShare = 0;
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
// stays where it is, or a white that was picked, if it is the better hold or the only one. Where neither is
// clearly the better one, both results are mixed. `darkest` is the darkest tone of the layer.
void TakeOutCast(QRgb grey, LevelsOptions& options, QRgb black, QRgb white, QRgb darkest);

// What `tone` makes of a level without its cast; it takes an int and gives a double.
template <class Tone>
double WithoutCast(int level, const ChannelLevels& levels, Tone tone) {
    const auto after = [&](const CastGain& cast) {
        return tone(ClampToByte(cast.pivot + (level - cast.pivot) * cast.gain + 0.5));
    };
    return std::lerp(after(levels.aroundBlack), after(levels.aroundWhite), levels.whiteShare);
}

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
    QRgb darkest = qRgb(0, 0, 0);  // of the layer's tones

    LevelsOptions Options() const;
};

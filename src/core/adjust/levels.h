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
    double black = 0;
    double white = 255;  // the same as `black`: the channel stays as it is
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

// The colours that were picked to become black, grey and white.
struct PickedColors {
    std::optional<QRgb> black = {};
    std::optional<QRgb> grey = {};
    std::optional<QRgb> white = {};
    QImage layer = {};  // a small copy, which shows how the grey is best made grey

    QRgb Black() const { return black.value_or(qRgb(0, 0, 0)); }
    QRgb White() const { return white.value_or(qRgb(255, 255, 255)); }
};

// What a dialog over this layer begins with.
PickedColors NothingPicked(const QImage& layer);

// Levels that cut all channels alike: the points lie so far on the way from the picked black (0) to the
// picked white (255). A grey loses its cast before.
LevelsOptions PointsBetween(const PickedColors& picked, int black, int white);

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
    PickedColors picked = {};

    LevelsOptions Options() const;
};

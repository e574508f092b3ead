#include "core/adjust/levels.h"

#include <algorithm>

namespace {

// The least and the most of what `value` makes of the three channels.
template <class Value>
std::pair<double, double> RangeOf(Value value) {
    return std::minmax({value(qRed), value(qGreen), value(qBlue)});
}

// How colourful what is dark becomes, in levels, if the white stays what it is while a grey becomes grey. A
// sunset's darkest tone does; on a faded print only black does, which the print doesn't have.
double ColorOfDark(QRgb grey, QRgb black, QRgb white, QRgb darkest) {
    const auto part = [=](QRgb color, int (*of)(QRgb)) {
        return std::max(of(color) - of(black), 0) / std::max<double>(of(white) - of(black), 1);
    };
    const double meeting = (part(grey, qRed) + part(grey, qGreen) + part(grey, qBlue)) / 3;
    const auto colorOf = [&](QRgb dark) {
        const auto [least, most] = RangeOf([&](int (*of)(QRgb)) {
            return 1 - (1 - part(dark, of)) * (1 - meeting) / std::max(1 - part(grey, of), 0.01);
        });
        return 255 * (most - least);
    };
    return std::min(colorOf(black), colorOf(darkest));
}

// Of a picked white and the black, how far the white is the one to stay what it is while a grey becomes grey.
double ShareOfWhite(QRgb grey, QRgb black, QRgb white, QRgb darkest) {
    const bool isPaler =
        WeakestChannel(white) * StrongestChannel(grey) > WeakestChannel(grey) * StrongestChannel(white);
    // The black would set the channels far apart.
    const auto [least, most] = RangeOf([=](int (*of)(QRgb)) {
        return std::max(of(grey) - of(black), 1) / static_cast<double>(std::max(of(grey), 1));
    });
    const bool isBlackNoHold = most / least > 2;
    if (isPaler || isBlackNoHold) return 1;
    return std::clamp((60 - ColorOfDark(grey, black, white, darkest)) / 40, 0.0, 1.0);
}

}  // namespace

void TakeOutCast(QRgb grey, LevelsOptions& options, QRgb black, QRgb white, QRgb darkest) {
    struct Channel {
        ChannelLevels& levels;
        int level, black, white;
        double Slope() const { return (levels.white - levels.black) / 255.0; }
    };
    const Channel channels[] = {{options.red, qRed(grey), qRed(black), qRed(white)},
                                {options.green, qGreen(grey), qGreen(black), qGreen(white)},
                                {options.blue, qBlue(grey), qBlue(black), qBlue(white)}};
    double meeting = 0;
    for (const Channel& c : channels) meeting += (c.level - c.levels.black) / c.Slope();
    meeting /= 3;
    // With the black held, a grey that the points cut off would put out whole channels.
    const bool isCutOff = meeting < 0;
    const bool isWhiteFarther = 2 * ChannelSum(grey) < ChannelSum(black) + ChannelSum(white);
    double whiteShare = 0;
    if ((white & RGB_MASK) != RGB_MASK && isWhiteFarther)
        whiteShare = isCutOff ? 1 : ShareOfWhite(grey, black, white, darkest);
    for (const Channel& c : channels) {
        const double target = c.levels.black + meeting * c.Slope();
        c.levels.aroundBlack = {std::max(target - c.black, 1.0) / std::max(c.level - c.black, 1), c.black};
        c.levels.aroundWhite = {std::max(c.white - target, 1.0) / std::max(c.white - c.level, 1), c.white};
        c.levels.whiteShare = whiteShare;
    }
}

ByteTable LevelsTable(const ChannelLevels& levels) {
    if (levels.black == levels.white) return TableOf([](int v) { return v; });
    const auto tone = [&](int v) {
        int t = ClampToByte((v - levels.black) * 255 / (levels.white - levels.black));
        const int low = levels.outputBlack, high = levels.outputWhite;
        if (t <= low) t = ClampToByte(t + (low - t) * low / 255);
        if (t >= high) t = ClampToByte(t + (high - t) * (255 - high) / 255);
        return t * levels.gain;
    };
    return TableOf([&](int v) { return WithoutCast(v, levels, tone) + 0.5; });
}

void ApplyLevels(QImage& picture, const LevelsOptions& options) {
    ApplyTables(picture, {LevelsTable(options.red), LevelsTable(options.green), LevelsTable(options.blue)});
}

LevelsOptions LevelsSettings::Options() const {
    const double shift = (midpoint - 0.5) * 255;
    const auto isChosen = [&](Channel own) { return channel == kAll || channel == own; };
    const auto levelsOf = [&](Channel own, int (*part)(QRgb)) {
        if (!isChosen(own)) return ChannelLevels();
        const int low = std::min(ClampToByte(black + shift) + part(blackColor), 254);
        const int high = std::max(std::min(ClampToByte(white + shift), part(whiteColor)), low + 1);
        return ChannelLevels{low, high, outputBlack, outputWhite};
    };
    LevelsOptions options;
    options.red = levelsOf(kRed, qRed);
    options.green = levelsOf(kGreen, qGreen);
    options.blue = levelsOf(kBlue, qBlue);
    if (greyColor) TakeOutCast(*greyColor, options, blackColor, whiteColor, darkest);
    if (!isChosen(kRed)) options.red = {};
    if (!isChosen(kGreen)) options.green = {};
    if (!isChosen(kBlue)) options.blue = {};
    return options;
}

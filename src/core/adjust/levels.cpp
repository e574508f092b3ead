#include "core/adjust/levels.h"

#include <algorithm>

namespace {

// Of a picked white and the black, whether the white is the one to stay what it is while a grey becomes grey.
bool IsWhiteTheBetterHold(QRgb grey, QRgb black, QRgb white) {
    // How far the channels are apart: the largest value by the smallest.
    const auto spread = [&](double (*of)(int grey, int black, int white)) {
        const auto [least, most] = std::minmax({of(qRed(grey), qRed(black), qRed(white)),
                                                of(qGreen(grey), qGreen(black), qGreen(white)),
                                                of(qBlue(grey), qBlue(black), qBlue(white))});
        return most / least;
    };
    // A glow in the sky is no white in the light that falls on the grey: black would take on a colour.
    const bool castsAgree =
        spread([](int grey, int, int white) { return 256.0 * grey / std::max(white, 1) + 4; }) <= 1.5;
    const bool isPaler =
        WeakestChannel(white) * StrongestChannel(grey) > WeakestChannel(grey) * StrongestChannel(white);
    const bool isBlackNoHold = spread([](int grey, int black, int) {
                                   return std::max(grey - black, 1) / static_cast<double>(std::max(grey, 1));
                               }) > 2;
    return castsAgree || isPaler || isBlackNoHold;
}

}  // namespace

void TakeOutCast(QRgb grey, LevelsOptions& options, QRgb black, QRgb white) {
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
    const bool keepsWhite = (white & RGB_MASK) != RGB_MASK && isWhiteFarther &&
                            (isCutOff || IsWhiteTheBetterHold(grey, black, white));
    for (const Channel& c : channels) {
        const int kept = keepsWhite ? c.white : c.black;
        const auto distance = [&](double level) {
            return std::max(keepsWhite ? kept - level : level - kept, 1.0);
        };
        c.levels.castGain = distance(c.levels.black + meeting * c.Slope()) / distance(c.level);
        c.levels.castPivot = kept;
    }
}

int WithoutCast(int level, const ChannelLevels& levels) {
    return ClampToByte(levels.castPivot + (level - levels.castPivot) * levels.castGain + 0.5);
}

ByteTable LevelsTable(const ChannelLevels& levels) {
    if (levels.black == levels.white) return TableOf([](int v) { return v; });
    return TableOf([&](int v) {
        v = WithoutCast(v, levels);
        int t = ClampToByte((v - levels.black) * 255 / (levels.white - levels.black));
        const int low = levels.outputBlack, high = levels.outputWhite;
        if (t <= low) t = ClampToByte(t + (low - t) * low / 255);
        if (t >= high) t = ClampToByte(t + (high - t) * (255 - high) / 255);
        return t * levels.gain + 0.5;
    });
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
    if (greyColor) TakeOutCast(*greyColor, options, blackColor, whiteColor);
    if (!isChosen(kRed)) options.red = {};
    if (!isChosen(kGreen)) options.green = {};
    if (!isChosen(kBlue)) options.blue = {};
    return options;
}

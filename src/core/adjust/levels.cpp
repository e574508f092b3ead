#include "core/adjust/levels.h"

#include <algorithm>
#include <utility>

void TakeOutCast(QRgb color, LevelsOptions& options) {
    const std::pair<ChannelLevels&, int> channels[] = {
        {options.red, qRed(color)}, {options.green, qGreen(color)}, {options.blue, qBlue(color)}};
    const auto slope = [](const ChannelLevels& levels) { return (levels.white - levels.black) / 255.0; };
    double meeting = 0;
    for (const auto& [levels, level] : channels) meeting += (level - levels.black) / slope(levels);
    meeting /= 3;
    for (const auto& [levels, level] : channels)
        levels.castGain = std::max(levels.black + meeting * slope(levels) - levels.castPivot, 1.0) /
                          std::max(level - levels.castPivot, 1);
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
        return ChannelLevels{.black = low,
                             .white = high,
                             .outputBlack = outputBlack,
                             .outputWhite = outputWhite,
                             .castPivot = part(blackColor)};
    };
    LevelsOptions options;
    options.red = levelsOf(kRed, qRed);
    options.green = levelsOf(kGreen, qGreen);
    options.blue = levelsOf(kBlue, qBlue);
    if (greyColor) TakeOutCast(*greyColor, options);
    if (!isChosen(kRed)) options.red = {};
    if (!isChosen(kGreen)) options.green = {};
    if (!isChosen(kBlue)) options.blue = {};
    return options;
}

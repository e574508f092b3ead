#include "core/adjust/levels.h"

#include <algorithm>

double GreyGain(QRgb color, int (*part)(QRgb)) {
    const double mean = ChannelSum(color) / 3.0;
    return std::max(mean, 1.0) / std::max(part(color), 1);
}

ByteTable LevelsTable(const ChannelLevels& levels) {
    if (levels.black == levels.white) return TableOf([](int v) { return v; });
    return TableOf([&](int v) {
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
    if (!greyColor) return options;

    // The gains come last, so they take out the cast that the other points have left.
    const QRgb cast =
        qRgb(LevelsTable(options.red)[qRed(*greyColor)], LevelsTable(options.green)[qGreen(*greyColor)],
             LevelsTable(options.blue)[qBlue(*greyColor)]);
    if (isChosen(kRed)) options.red.gain = GreyGain(cast, qRed);
    if (isChosen(kGreen)) options.green.gain = GreyGain(cast, qGreen);
    if (isChosen(kBlue)) options.blue.gain = GreyGain(cast, qBlue);
    return options;
}

#include "core/adjust/levels.h"

#include <algorithm>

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
    const auto levelsOf = [&](Channel own, int (*part)(QRgb)) {
        if (channel != kAll && channel != own) return ChannelLevels();
        const int low = std::min(ClampToByte(black + shift) + part(blackColor), 254);
        const int high = std::max(std::min(ClampToByte(white + shift), part(whiteColor)), low + 1);
        return ChannelLevels{low, high, outputBlack, outputWhite, part(greyColor) / 128.0};
    };
    LevelsOptions options;
    options.red = levelsOf(kRed, qRed);
    options.green = levelsOf(kGreen, qGreen);
    options.blue = levelsOf(kBlue, qBlue);
    return options;
}

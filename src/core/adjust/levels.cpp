#include "core/adjust/levels.h"

#include <algorithm>

#include "core/transform/rescale.h"

namespace {

// 1 is a grey, 0 a pure colour.
double Paleness(QRgb color) {
    return WeakestChannel(color) / std::max<double>(StrongestChannel(color), 1);
}

// How much grey the levels leave in what is seen of a picture: 1 if all of it is grey.
double GreynessBy(const LevelsOptions& options, QImage picture) {
    ApplyLevels(picture, options);
    const ConstRows rows = ReadRows(picture);
    double sum = 0;
    int weight = 0;
    for (int y = 0; y < rows.Height(); ++y)
        for (int x = 0; x < rows.Width(); ++x) {
            const QRgb color = rows[y][x];
            sum += qAlpha(color) / (1 + (StrongestChannel(color) - WeakestChannel(color)) / 20.0);
            weight += qAlpha(color);
        }
    return sum / std::max(weight, 1);
}

// How far the picked grey lies on the way from black to white.
double WayOfGrey(const PickedColors& picked) {
    const int black = ChannelSum(picked.Black()), range = ChannelSum(picked.White()) - black;
    return range == 0 ? 0 : (ChannelSum(*picked.grey) - black) / static_cast<double>(range);
}

LevelsOptions PointsBetween(const PickedColors& picked, int black, int white, double whiteShare) {
    const auto pointsOf = [&](int (*part)(QRgb)) {
        const int dark = part(picked.Black()), light = part(picked.White());
        ChannelLevels levels;
        levels.black = dark + black * (light - dark) / 255.0;
        // A black point above the white one would turn the tones over.
        levels.white = std::max(dark + white * (light - dark) / 255.0, levels.black + 1);
        if (picked.grey) {
            const int grey = part(*picked.grey);
            const double target = dark + WayOfGrey(picked) * (light - dark);
            levels.aroundBlack = {std::max(target - dark, 1.0) / std::max(grey - dark, 1), dark};
            levels.aroundWhite = {std::max(light - target, 1.0) / std::max(light - grey, 1), light};
            levels.whiteShare = whiteShare;
        }
        return levels;
    };
    LevelsOptions options;
    options.red = pointsOf(qRed);
    options.green = pointsOf(qGreen);
    options.blue = pointsOf(qBlue);
    return options;
}

// Of a picked white and the black, how far the white is the one to stay what it is while the grey becomes
// grey: the wrong one tints whatever is far from it.
double ShareOfWhite(const PickedColors& picked) {
    if (!picked.grey || !picked.white) return 0;
    const auto greynessBy = [&](double whiteShare) {
        return GreynessBy(PointsBetween(picked, 0, 255, whiteShare), picked.layer);
    };
    return std::clamp(0.7 + 4 * (greynessBy(1) - greynessBy(0)) + Paleness(*picked.white) -
                          Paleness(*picked.grey) - WayOfGrey(picked),
                      0.0, 1.0);
}

}  // namespace

PickedColors NothingPicked(const QImage& layer) {
    return {.layer = Rescale(layer, {64, 64}, Resampling::Box)};
}

LevelsOptions PointsBetween(const PickedColors& picked, int black, int white) {
    return PointsBetween(picked, black, white, ShareOfWhite(picked));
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
    LevelsOptions options =
        PointsBetween(picked, std::min(ClampToByte(black + shift), 254), ClampToByte(white + shift));
    for (const auto& [own, levels] :
         {std::pair(kRed, &options.red), {kGreen, &options.green}, {kBlue, &options.blue}}) {
        levels->outputBlack = outputBlack;
        levels->outputWhite = outputWhite;
        if (channel != kAll && channel != own) *levels = {};
    }
    return options;
}

#include "core/adjust/exposure.h"

#include <algorithm>

#include "core/adjust/levels.h"

namespace {

constexpr double kLevelsOfAStep = 12.75;

ChannelLevels PointsOf(const ExposureOptions& options, int (*part)(QRgb)) {
    const int black = options.black ? part(*options.black) : ClampToByte(-options.offset * 255);
    const int white = options.white ? part(*options.white) : ClampToByte(255 - options.offset * 255);
    // A black point above the white one would turn the tones over.
    return {.black = black, .white = std::max(white, black + 1)};
}

ByteTable ExposureTable(const ChannelLevels& points, double exposure, double gain) {
    const int floor = ClampToByte(exposure * kLevelsOfAStep);
    const int ceiling = 255 - ClampToByte(-exposure * kLevelsOfAStep);
    const double range = points.white - points.black;
    const auto tone = [=](int level) {
        int x = ClampToByte((level - points.black) / range * 255 + 0.5);
        if (x <= floor) x = ClampToByte(x + (floor - x) * floor / 255.0);
        if (x >= ceiling) x = ClampToByte(x + (ceiling - x) * (255 - ceiling) / 255.0);
        return x * gain;
    };
    return TableOf([&](int level) { return WithoutCast(level, points, tone) + 0.5; });
}

}  // namespace

void ApplyExposure(QImage& picture, const ExposureOptions& options) {
    LevelsOptions points;
    points.red = PointsOf(options, qRed);
    points.green = PointsOf(options, qGreen);
    points.blue = PointsOf(options, qBlue);
    if (options.grey)
        TakeOutCast(*options.grey, points, options.black.value_or(0xff000000),
                    options.white.value_or(0xffffffff), options.darkest);
    const auto tableOf = [&](const ChannelLevels& channel) {
        return ExposureTable(channel, options.exposure, options.grey ? 1 : 2 * options.gamma);
    };
    ApplyTables(picture, {tableOf(points.red), tableOf(points.green), tableOf(points.blue)}, Pixels::Visible);
}

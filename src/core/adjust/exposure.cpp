/*
 * Turns the options into one table per channel and sends the picture through them. Black and white
 * points stretch the range first, then the exposure bends its ends, and the gain comes last.
 */
#include "core/adjust/exposure.h"

namespace {

constexpr double kLevelsOfAStep = 12.75;

ByteTable ExposureTable(const ChannelLevels& points, double exposure, double gain) {
    // Only one end moves: an exposure of 4 gives a floor of 51, which lifts 0 to 10 and leaves 51
    // alone. At 20 the floor is 255 and every tone becomes white.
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
    const PickedColors& picked = options.picked;
    // An offset of -0.2 puts black at 51, while white is clamped to 255.
    const LevelsOptions points = PointsBetween(picked, picked.black ? 0 : ClampToByte(-options.offset * 255),
                                               picked.white ? 255 : ClampToByte(255 - options.offset * 255));
    const auto tableOf = [&](const ChannelLevels& channel) {
        return ExposureTable(channel, options.exposure, picked.grey ? 1 : 2 * options.gamma);
    };
    ApplyTables(picture, {tableOf(points.red), tableOf(points.green), tableOf(points.blue)}, Pixels::Visible);
}

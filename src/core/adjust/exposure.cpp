#include "core/adjust/exposure.h"

#include <algorithm>

#include "core/adjust/levels.h"

namespace {

constexpr double kLevelsOfAStep = 12.75;

ByteTable ExposureTable(const ExposureOptions& options, int (*part)(QRgb), double gain) {
    const int floor = ClampToByte(options.exposure * kLevelsOfAStep);
    const int ceiling = 255 - ClampToByte(-options.exposure * kLevelsOfAStep);
    const int black = options.black ? part(*options.black) : ClampToByte(-options.offset * 255);
    const int white = options.white ? part(*options.white) : ClampToByte(255 - options.offset * 255);
    // A black point above the white one would turn the tones over.
    const double range = std::max(white - black, 1);
    return TableOf([=](int level) {
        int x = ClampToByte((level - black) / range * 255 + 0.5);
        if (x <= floor) x = ClampToByte(x + (floor - x) * floor / 255.0);
        if (x >= ceiling) x = ClampToByte(x + (ceiling - x) * (255 - ceiling) / 255.0);
        return x * gain + 0.5;
    });
}

}  // namespace

void ApplyExposure(QImage& picture, const ExposureOptions& options) {
    const auto tableOf = [&](int (*part)(QRgb)) {
        if (!options.grey) return ExposureTable(options, part, 2 * options.gamma);
        // The gain comes last, so it takes out the cast that the other points have left.
        const auto left = [&](int (*of)(QRgb)) { return ExposureTable(options, of, 1)[of(*options.grey)]; };
        return ExposureTable(options, part, GreyGain(qRgb(left(qRed), left(qGreen), left(qBlue)), part));
    };
    ApplyTables(picture, {tableOf(qRed), tableOf(qGreen), tableOf(qBlue)}, Pixels::Visible);
}

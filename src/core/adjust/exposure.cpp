#include "core/adjust/exposure.h"

#include <algorithm>

#include "core/picture/pixel_pass.h"

namespace {

constexpr double kLevelsOfAStep = 12.75;

ByteTable ExposureTable(const ExposureOptions& options, int (*part)(QRgb)) {
    const int floor = ClampToByte(options.exposure * kLevelsOfAStep);
    const int ceiling = 255 - ClampToByte(-options.exposure * kLevelsOfAStep);
    const int black = options.black ? part(*options.black) : ClampToByte(-options.offset * 255);
    const int white = options.white ? part(*options.white) : ClampToByte(255 - options.offset * 255);
    // A black point above the white one would turn the tones over.
    const double range = std::max(white - black, 1);
    const double gain = options.grey ? part(*options.grey) / 128.0 : 2 * options.gamma;
    return TableOf([=](int level) {
        int x = ClampToByte((level - black) / range * 255 + 0.5);
        if (x <= floor) x = ClampToByte(x + (floor - x) * floor / 255.0);
        if (x >= ceiling) x = ClampToByte(x + (ceiling - x) * (255 - ceiling) / 255.0);
        return x * gain + 0.5;
    });
}

}  // namespace

void ApplyExposure(QImage& picture, const ExposureOptions& options) {
    ApplyTables(picture,
                {ExposureTable(options, qRed), ExposureTable(options, qGreen), ExposureTable(options, qBlue)},
                Pixels::Visible);
}

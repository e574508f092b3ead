#pragma once

#include <QImage>
#include <optional>

// As made, nothing changes.
struct ExposureOptions {
    double exposure = 0;  // -20 … 20: presses the tones towards black or white
    double offset = 0;    // -0.5 … 0.5: the share of the range that is cut off at the dark or the light end
    double gamma = 0.5;   // half the factor of all channels

    // Picked colours. Black and white take the place of the offset at their end; the grey one becomes
    // grey, in place of the gamma.
    std::optional<QRgb> black = {};
    std::optional<QRgb> grey = {};
    std::optional<QRgb> white = {};
    QRgb darkest = qRgb(0, 0, 0);  // of the layer's tones
};

// Visible pixels only.
void ApplyExposure(QImage& picture, const ExposureOptions& options);

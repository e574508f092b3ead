#pragma once

#include <QRgb>
#include <algorithm>

// A colour as red, green and blue, or as hue (degrees), saturation and value (bytes) in the same three
// members. Conversions cut fractions off; rounding them would change the result of every adjustment that uses
// hues.
struct CColorTriple {
    int r = 0;
    int g = 0;
    int b = 0;

    static CColorTriple Of(QRgb color) { return {qRed(color), qGreen(color), qBlue(color)}; }
    QRgb ToRgb(int alpha = 255) const { return qRgba(r, g, b, alpha); }

    CColorTriple RgbToHsv() const {
        const int max = std::max({r, g, b});
        const int delta = max - std::min({r, g, b});
        if (delta == 0) return {0, 0, max};
        double hue;
        if (r == max)
            hue = static_cast<double>(g - b) / delta;
        else if (g == max)
            hue = static_cast<double>(b - r) / delta + 2;
        else
            hue = static_cast<double>(r - g) / delta + 4;
        hue *= 60;
        if (hue < 0) hue += 360;
        if (hue == 360.0) hue = 0;
        return {static_cast<int>(hue), static_cast<int>(static_cast<double>(delta) / max * 255), max};
    }

    // The hue is brought into 0 … 359, saturation and value into 0 … 255, before they are converted.
    CColorTriple HsvToRgb() const {
        const int hue = r >= 0 && r <= 360 ? r : (r % 360 + 360) % 360;
        const int saturation = std::clamp(g, 0, 255);
        const int value = std::clamp(b, 0, 255);
        const double chroma = saturation * value / 255.0;
        const double low = value - chroma;
        const int m = static_cast<int>(low);
        if (hue <= 60) return {value, static_cast<int>(low + chroma * hue / 60), m};
        if (hue < 120) return {static_cast<int>(low + chroma * (2 - hue / 60.0)), value, m};
        if (hue < 180) return {m, value, static_cast<int>(low + chroma * (hue / 60.0 - 2))};
        if (hue < 240) return {m, static_cast<int>(low + chroma * (4 - hue / 60.0)), value};
        if (hue <= 300) return {static_cast<int>(low + chroma * (hue / 60.0 - 4)), m, value};
        return {value, m, static_cast<int>(low + chroma * (360 - hue) / 60)};
    }
};

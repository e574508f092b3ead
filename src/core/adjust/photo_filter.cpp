/*
 * Strengthens each pixel's saturation in HSL, then mixes the result towards the filter colour.
 */
#include "core/adjust/photo_filter.h"

#include "core/color/hsl.h"
#include "core/picture/pixel_pass.h"

namespace {

// An amount of 0 gives the channel back, 255 gives the filter.
VEMO_INLINE int Tinted(int channel, int filter, int amount) {
    return (channel * 255 + (filter - channel) * amount) / 255;
}

// A pixel moves by `fixed` of 255 parts, and by `ofLight` times its lightness.
VEMO_WIDE void FilterLine(QRgb* colors, int count, QRgb filter, double fixed, double ofLight) {
    for (int i = 0; i < count; ++i) {
        HslColor hsl = RgbToHsl(colors[i]);
        hsl.saturation = 150 * hsl.saturation / 128;
        const QRgb c = HslToRgb(hsl);
        const int amount = static_cast<int>(fixed + ofLight * hsl.lightness);
        colors[i] = qRgb(Tinted(qRed(c), qRed(filter), amount), Tinted(qGreen(c), qGreen(filter), amount),
                         Tinted(qBlue(c), qBlue(filter), amount));
    }
}

}  // namespace

void ApplyPhotoFilter(QImage& picture, QRgb color, int density, bool preserveLight) {
    const double amount = PercentToByte(density) / 2.0;
    ChangeLines(picture, [=](QRgb* colors, int count) {
        // One of the two parts is always 0: the move is either the same for all pixels or grows
        // with their lightness, and then black does not move.
        FilterLine(colors, count, color, preserveLight ? 0 : amount, preserveLight ? amount : 0);
    });
}

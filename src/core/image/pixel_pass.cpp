#include "core/image/pixel_pass.h"

void ApplyTables(QImage& picture, const ChannelTables& tables, Pixels which) {
    // Values already at their place in the pixel, so that a pixel is three look-ups and nothing else.
    std::array<QRgb, 256> red, green, blue;
    for (int i = 0; i < 256; ++i) {
        red[i] = QRgb(tables.red[i]) << 16;
        green[i] = QRgb(tables.green[i]) << 8;
        blue[i] = tables.blue[i];
    }
    ChangeLines(
        picture,
        [&](QRgb* colors, int count) {
            for (int i = 0; i < count; ++i)
                colors[i] = red[qRed(colors[i])] | green[qGreen(colors[i])] | blue[qBlue(colors[i])];
        },
        which);
}

VEMO_WIDE void WriteColors(QRgb* pixels, const QRgb* colors, int count, Pixels which) {
    const QRgb always = which == Pixels::All ? 0x00ffffff : 0;
    for (int i = 0; i < count; ++i) {
        const QRgb mask = pixels[i] >> 24 != 0 ? 0x00ffffff : always;
        pixels[i] = (pixels[i] & ~mask) | (colors[i] & mask);
    }
}

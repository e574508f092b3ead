#pragma once

#include <new>

#include "core/color/hsv_line.h"
#include "core/filter/color_mix.h"
#include "core/imitate/imitation_options.h"
#include "core/select/mask_bitmap.h"

// The passes that the aspects share. Rows count from the bottom, in the masks as well.

// The weight of a pixel in a band of tones, fading to 0 where the band ends. That of the highlights goes up
// to 300.
inline int BandWeight(Tendency band, QRgb pixel) {
    const int grey = GreyLevel(pixel);
    if (band == Tendency::Highlights) return std::max(0, grey - 180) * 200 / 50;
    if (band == Tendency::Midtones) return std::max(0, 30 - std::abs(grey - 170)) * 200 / 30;
    return std::max(0, 70 - std::abs(grey - 70)) * 200 / 70;
}

// `own` moved towards `wanted` by its weight in a band; all the way when there is no band.
inline QRgb MixInBand(Tendency band, QRgb own, QRgb wanted) {
    return band == Tendency::All ? wanted : MixColorsByPart(own, wanted, BandWeight(band, own));
}

struct Hsv {
    int hue;
    int saturation;
    int value;
};

// `shift(hsv, x, y)` changes hue, saturation or value of each pixel, within their ranges. The pixel then
// takes the colour `take(pixel, shifted colour, hsv)`, and keeps its alpha.
template <class Shift, class Take>
void ShiftHsv(QImage& picture, const Shift& shift, const Take& take) {
    const Rows rows = WriteRows(picture).FromBottom();
    ForEachRow(rows.Height(), [&](int y) {
        for (int x = 0; x < rows.Width(); x += kLine) {
            const int count = std::min(kLine, rows.Width() - x);
            QRgb* pixels = rows[y] + x;
            HsvLine line(pixels, count);
            for (int i = 0; i < count; ++i) {
                Hsv hsv{line.hue[i], line.saturation[i], line.value[i]};
                shift(hsv, x + i, y);
                line.hue[i] = hsv.hue;
                line.saturation[i] = hsv.saturation;
                line.value[i] = hsv.value;
            }
            QRgb shifted[kLine];
            HsvToColors(line.hue, line.saturation, line.value, shifted, count);
            for (int i = 0; i < count; ++i) {
                const Hsv hsv{line.hue[i], line.saturation[i], line.value[i]};
                pixels[i] = WithAlphaOf(take(pixels[i], shifted[i], hsv), pixels[i]);
            }
        }
    });
}

template <class Shift>
void ShiftHsv(QImage& picture, const Shift& shift) {
    ShiftHsv(picture, shift, [](QRgb, QRgb shifted, Hsv) { return shifted; });
}

// Every pixel becomes `change(pixel, x, y)`.
template <class Change>
void ChangeByPlace(QImage& picture, const Change& change) {
    const Rows rows = WriteRows(picture).FromBottom();
    ForEachRow(rows.Height(), [&](int y) {
        QRgb* row = rows[y];
        for (int x = 0, width = rows.Width(); x < width; ++x) row[x] = change(row[x], x, y);
    });
}

// The mask of `level(x, y)`. Without memory it ends the present work.
template <class Level>
CMaskBitmap MaskOf(QSize size, const Level& level) {
    CMaskBitmap mask;
    if (!mask.CreateBlank(size.width(), size.height())) throw std::bad_alloc();
    ForEachRow(size.height(), [&](int y) {
        uchar* row = mask.GetRow(y);
        for (int x = 0, width = size.width(); x < width; ++x) row[x] = static_cast<uchar>(level(x, y));
    });
    return mask;
}

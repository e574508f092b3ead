#pragma once

#include <QRgb>
#include <algorithm>

#include "core/picture/mix_colors.h"

// Lays paint on a pixel by its coverage (0 … 255), as every painting and filling tool does. On an opaque
// pixel each channel moves by coverage/255 towards the paint; elsewhere the alpha rises towards 255 as well,
// and the paint shows in its own colour on an empty place.
inline QRgb LayPaint(QRgb under, QRgb paint, int coverage) {
    if (coverage <= 0) return under;
    const int a = qAlpha(under);
    if (a == 255) return MixColorsRoundedBack(under, paint, coverage);
    const int whole = std::max(a + (255 - a) * coverage / 255, coverage);
    const auto mix = [=](int s, int c) { return std::clamp(s + (c - s) * coverage / whole, 0, 255); };
    return qRgba(mix(qRed(under), qRed(paint)), mix(qGreen(under), qGreen(paint)),
                 mix(qBlue(under), qBlue(paint)), whole);
}

// The same, but rounded down after `bias`/255 (0 … 254) is added. Dabs that round in every way one after the
// other add up to the very paint, however faint they are.
inline QRgb LayPaint(QRgb under, QRgb paint, int coverage, int bias) {
    if (coverage <= 0) return under;
    const int a = qAlpha(under);
    if (a == 255) return MixColors(under, paint, coverage, bias);
    const int whole = (a * (255 - coverage) + 255 * coverage + bias) / 255;
    const auto mix = [=](int s, int c) {
        return (s * (whole - coverage) + c * coverage + bias * whole / 255) / whole;
    };
    return qRgba(mix(qRed(under), qRed(paint)), mix(qGreen(under), qGreen(paint)),
                 mix(qBlue(under), qBlue(paint)), whole);
}

// A colour as it looks on white paper.
inline QRgb OnWhite(QRgb color) {
    return qAlpha(color) == 255 ? color : LayPaint(0xffffffff, color, qAlpha(color));
}

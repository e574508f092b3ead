#pragma once

#include <QRgb>

#include "core/blend/modes.h"
#include "core/image/pixel_pass.h"

// What runs behind the labels, shared by single colours and whole pictures. A mode computes m from the upper
// colour s and the lower colour d, channel by channel or from the whole colours; m then moves towards d by t.
struct ModeFormula {
    const uchar* channel = nullptr;                   // m of every pair, at [s << 8 | d]
    QRgb (*color)(QRgb upper, QRgb lower) = nullptr;  // for modes that look at the whole colour
    bool exact = false;                               // how m is mixed with d, see MixLower

    // m of two colours; its alpha means nothing.
    QRgb Of(QRgb upper, QRgb lower) const {
        if (color) return color(upper, lower);
        const auto m = [this](int s, int d) { return channel[s << 8 | d]; };
        return qRgb(m(qRed(upper), qRed(lower)), m(qGreen(upper), qGreen(lower)),
                    m(qBlue(upper), qBlue(lower)));
    }

    // The share of the lower colour is truncated, so that what is left over stays with m; the modes that are
    // marked exact truncate the sum.
    int MixLower(int m, int d, int t) const {
        return exact ? (m * (255 - t) + d * t) / 255 : m + t * (d - m) / 255;
    }
    // The alpha of the result is the lower colour's.
    QRgb MixLower(QRgb m, QRgb d, int t) const {
        if (t == 0) return WithAlphaOf(m, d);
        return qRgba(MixLower(qRed(m), qRed(d), t), MixLower(qGreen(m), qGreen(d), t),
                     MixLower(qBlue(m), qBlue(d), t), qAlpha(d));
    }
};

const ModeFormula& FormulaOf(Blend mode);

#pragma once

#include <QRgb>

#include "core/blend/modes.h"
#include "core/color/hsv_line.h"
#include "core/picture/mix_colors.h"

// What runs behind the labels, shared by single colours and whole pictures. A mode computes m from the upper
// colour s and the lower colour d, channel by channel or from the whole colours; m then moves towards d by t.

// m of up to kLine pairs. The alpha of m means nothing.
using ColorLine = void (*)(const QRgb* upper, const QRgb* lower, QRgb* m, int count);
// The same for single channels.
using ChannelLine = void (*)(const uchar* s, const uchar* d, uchar* m, int count);

struct ModeFormula {
    const uchar* table = nullptr;    // m of every pair of channels, at [s << 8 | d]
    ChannelLine channels = nullptr;  // for formulas that are quicker than looking their results up
    ColorLine colors = nullptr;      // for modes that look at the whole colour, which have no table
    bool exact = false;              // see MixLine

    // The blended colours of up to kLine pairs, whose alpha means nothing.
    void Blend(const QRgb* upper, const QRgb* lower, int t, QRgb* result, int count) const;
};

const ModeFormula& FormulaOf(Blend mode);

// Moves m towards d by t of 255 parts. The part that it moves is truncated, so that what is left over stays
// with m; `exact` truncates the sum instead.
inline int MixChannel(int m, int d, int t, bool exact) {
    return exact ? (m * (255 - t) + d * t) / 255 : MixLevelsRoundedBack(m, d, t);
}
void MixLine(QRgb* m, const QRgb* d, int t, bool exact, int count);

// The modes that look at the whole colour.
void DarkerColorLine(const QRgb* upper, const QRgb* lower, QRgb* m, int count);
void LighterColorLine(const QRgb* upper, const QRgb* lower, QRgb* m, int count);
void MixBurnLine(const QRgb* upper, const QRgb* lower, QRgb* m, int count);
void MixLightenLine(const QRgb* upper, const QRgb* lower, QRgb* m, int count);
void HueLine(const QRgb* upper, const QRgb* lower, QRgb* m, int count);
void SaturationLine(const QRgb* upper, const QRgb* lower, QRgb* m, int count);
void LuminosityLine(const QRgb* upper, const QRgb* lower, QRgb* m, int count);

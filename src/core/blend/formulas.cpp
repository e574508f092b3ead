#include "core/blend/formulas.h"

#include <algorithm>

#include "core/base/wide.h"
#include "core/picture/picture.h"

namespace {

const uchar* Bytes(const QRgb* colors) {
    return reinterpret_cast<const uchar*>(colors);
}

VEMO_WIDE void LookUp(const uchar* table, const uchar* s, const uchar* d, QRgb* m, int count) {
    quint16 pairs[4 * kLine];
    for (int i = 0; i < 4 * count; ++i) pairs[i] = static_cast<quint16>(s[i] << 8 | d[i]);
    const quint16* pair = pairs;
    for (int i = 0; i < count; ++i, pair += 4)
        m[i] = QRgb(table[pair[2]]) << 16 | QRgb(table[pair[1]]) << 8 | table[pair[0]];
}

// In numbers of 16 bits. Adding 254 rounds the quotient up, which is towards m where m is the larger.
VEMO_WIDE void MixBytes(uchar* m, const uchar* d, int t, bool exact, int count) {
    const quint16 share = static_cast<quint16>(t), rest = 255 - share, up = exact ? 0 : 254;
    for (int i = 0; i < count; ++i) {
        const quint16 sum = static_cast<quint16>(m[i] * rest + d[i] * share);
        m[i] = static_cast<uchar>(static_cast<quint16>(sum + (m[i] > d[i] ? up : 0)) / 255);
    }
}

// Takes from `first` where the upper colour s is the darker one, else from `second`.
VEMO_WIDE void ChooseDarker(const QRgb* s, const QRgb* d, const QRgb* first, const QRgb* second,
                            QRgb* __restrict m, int count) {
    for (int i = 0; i < count; ++i) {
        const QRgb darker = -static_cast<QRgb>(GreyLevel(s[i]) <= GreyLevel(d[i]));
        m[i] = (first[i] & darker) | (second[i] & ~darker);
    }
}

// Keeps the lower colour where the saturation is 0. A grey has no hue: the 0 that stands for it would be red.
VEMO_WIDE void KeepWhereGrey(const int* saturation, const QRgb* lower, QRgb* __restrict m, int count) {
    for (int i = 0; i < count; ++i) {
        const QRgb isGrey = -static_cast<QRgb>(saturation[i] == 0);
        m[i] = (lower[i] & isGrey) | (m[i] & ~isGrey);
    }
}

bool IsNearlyBlack(QRgb color) {
    return ChannelSum(color) < 3;
}

VEMO_WIDE void SaturateNearBlack(const QRgb* colors, int* __restrict saturation, int count) {
    for (int i = 0; i < count; ++i) saturation[i] = std::min(255, saturation[i] << IsNearlyBlack(colors[i]));
}

// Both mixed modes go by the hue halfway between the two colours.
void MoveHalfway(QRgb* colors, const QRgb* lower, int count) {
    MixLine(colors, lower, 128, false, count);
}

}  // namespace

void MixLine(QRgb* m, const QRgb* d, int t, bool exact, int count) {
    MixBytes(reinterpret_cast<uchar*>(m), Bytes(d), t, exact, 4 * count);
}

void ModeFormula::Blend(const QRgb* upper, const QRgb* lower, int t, QRgb* result, int count) const {
    if (colors)
        colors(upper, lower, result, count);
    else if (channels)
        channels(Bytes(upper), Bytes(lower), reinterpret_cast<uchar*>(result), 4 * count);
    else
        LookUp(table, Bytes(upper), Bytes(lower), result, count);
    if (t > 0) MixLine(result, lower, t, exact, count);
}

void DarkerColorLine(const QRgb* upper, const QRgb* lower, QRgb* m, int count) {
    ChooseDarker(upper, lower, upper, lower, m, count);
}

// The one that the darker colour leaves over.
void LighterColorLine(const QRgb* upper, const QRgb* lower, QRgb* m, int count) {
    ChooseDarker(upper, lower, lower, upper, m, count);
}

void MixBurnLine(const QRgb* upper, const QRgb* lower, QRgb* m, int count) {
    HsvLine s(upper, count);
    SaturateNearBlack(upper, s.saturation, count);
    HsvToColors(s.hue, s.saturation, s.value, m, count);
    MoveHalfway(m, lower, count);
    HsvLine x(m, count);
    for (int i = 0; i < count; ++i) {
        x.saturation[i] = std::max(x.saturation[i], s.saturation[i]);
        x.value[i] = std::min(x.value[i], s.value[i]);
    }
    HsvToColors(x.hue, x.saturation, x.value, m, count);
}

void MixLightenLine(const QRgb* upper, const QRgb* lower, QRgb* m, int count) {
    const HsvLine s(upper, count), d(lower, count);
    HsvToColors(s.hue, s.saturation, s.value, m, count);
    for (int i = 0; i < count; ++i) m[i] = IsNearlyBlack(upper[i]) ? 0 : m[i];
    MoveHalfway(m, lower, count);
    const HsvLine x(m, count);
    HsvToColors(x.hue, d.saturation, d.value, m, count);
}

// The exchanges take one number from the upper colour and two from the lower one.

void HueLine(const QRgb* upper, const QRgb* lower, QRgb* m, int count) {
    const HsvLine s(upper, count), d(lower, count);
    HsvToColors(s.hue, d.saturation, d.value, m, count);
    KeepWhereGrey(s.saturation, lower, m, count);
}

void SaturationLine(const QRgb* upper, const QRgb* lower, QRgb* m, int count) {
    const HsvLine s(upper, count), d(lower, count);
    HsvToColors(d.hue, s.saturation, d.value, m, count);
    KeepWhereGrey(d.saturation, lower, m, count);
}

void LuminosityLine(const QRgb* upper, const QRgb* lower, QRgb* m, int count) {
    const HsvLine s(upper, count), d(lower, count);
    HsvToColors(d.hue, d.saturation, s.value, m, count);
}

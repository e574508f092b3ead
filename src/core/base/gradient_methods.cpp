/*
 * Implements the ways to blend two colours over a segment and lists them in the table through
 * which gradients call them. The byte-wise methods work on red, green, blue and alpha directly.
 * The HSL ones share InterpolateHsl and differ only in how far they let the hue turn. Wherever a
 * formula divides by the segment's length, equal ends are handled first by returning the start
 * colour.
 */
#include "core/base/gradient_methods.h"

#include <algorithm>
#include <cmath>

using namespace Qt::Literals::StringLiterals;

namespace {

// The hue is a fraction of a full turn, from 0 to below 1; saturation and lightness run from 0 to
// 1.
struct Hsl {
    float h = 0, s = 0, l = 0;
};

// Black and greys have hue 0, so that a sweep from them begins at red.
Hsl GradientRgbToHsl(QRgb color) {
    const double r = qRed(color) / 255.0, g = qGreen(color) / 255.0, b = qBlue(color) / 255.0;
    const double max = std::max({r, g, b}), min = std::min({r, g, b});
    const double l = (max + min) / 2, delta = max - min;
    // Greys leave here, before the divisions by delta below.
    if (delta <= 0) return {0, 0, static_cast<float>(l)};
    const double s = l <= 0.5 ? delta / (max + min) : delta / (2 - max - min);
    // Each is 0 for the largest channel and 1 for the smallest. They place the hue within its
    // sixth of the circle.
    const double toRed = (max - r) / delta, toGreen = (max - g) / delta, toBlue = (max - b) / delta;
    double h;
    if (r == max)
        h = g == min ? 5 + toBlue : 1 - toGreen;
    else if (g == max)
        h = b == min ? 1 + toRed : 3 - toBlue;
    else
        h = r == min ? 3 + toGreen : 5 - toRed;
    h /= 6;
    // Pure red comes out as 5 + 1 sixths, a full turn, and dropping the whole part makes it 0.
    return {static_cast<float>(h - std::floor(h)), static_cast<float>(s), static_cast<float>(l)};
}

QRgb GradientHslToRgb(const Hsl& hsl, int alpha) {
    const double l = hsl.l, s = hsl.s;
    // v is the largest channel and m, below, the smallest. Hue 0.25 at full saturation and
    // lightness 0.5 gives v = 1, m = 0, sextant 1 and rise 0.5, so the colour is 127, 255, 0.
    const double v = l <= 0.5 ? l * (1 + s) : l + s - l * s;
    if (v <= 0) return qRgba(0, 0, 0, alpha);
    const double m = 2 * l - v;
    const double h = 6.0 * hsl.h;
    const int sextant = static_cast<int>(h);
    const double rise = (v - m) * (h - sextant);
    const auto byte = [](double value) {
        // Rounding to single precision first lifts a value a hair below 1 to 1, so that truncation
        // gives 255 and not 254.
        return std::clamp(static_cast<int>(static_cast<float>(value) * 255.0), 0, 255);
    };
    const int top = byte(v), low = byte(m), rising = byte(m + rise), falling = byte(v - rise);
    switch (sextant) {
        case 0:
            return qRgba(top, rising, low, alpha);
        case 1:
            return qRgba(falling, top, low, alpha);
        case 2:
            return qRgba(low, top, rising, alpha);
        case 3:
            return qRgba(low, falling, top, alpha);
        case 4:
            return qRgba(rising, low, top, alpha);
        default:
            return qRgba(top, low, falling, alpha);
    }
}

// Each byte of the two colours, alpha too, through one formula; truncated.
template <class Formula>
QRgb EachByte(QRgb a, QRgb b, Formula formula) {
    return qRgba(static_cast<int>(formula(qRed(a), qRed(b))), static_cast<int>(formula(qGreen(a), qGreen(b))),
                 static_cast<int>(formula(qBlue(a), qBlue(b))),
                 static_cast<int>(formula(qAlpha(a), qAlpha(b))));
}

// From a to b on a straight line. Positions are single precision, the sums double: a colour that does not
// change comes out unchanged.
double Between(double a, double b, double t, double start, double end) {
    // Needs start and end to differ. From 0 to 200 between 0.25 and 0.75, t = 0.5 gives 200 * 0.25
    // / 0.5 = 100.
    return (b * (t - start) + a * (end - t)) / (end - start);
}

// `turn` gets the rising distance between the hues (0 to below 1) and says how far the hue moves.
template <class Turn>
QRgb InterpolateHsl(QRgb a, QRgb b, float t, float start, float end, Turn turn) {
    if (start == end) return a;
    const Hsl from = GradientRgbToHsl(a), to = GradientRgbToHsl(b);
    const double distance = static_cast<double>(to.h) - from.h;
    // Taking off the floor wraps a negative distance: from hue 0.9 to 0.1 it is -0.8, which
    // becomes 0.2.
    const double rising = distance - std::floor(distance);
    // The hue may run past either end of 0 to 1 here, as from 0.9 to 1.1; the next step folds it
    // back.
    const double h = Between(from.h, from.h + turn(rising), t, start, end);
    Hsl hsl;
    hsl.h = static_cast<float>(h - std::floor(h));
    if (hsl.h >= 1) hsl.h = 0;  // a hair below a full turn is a full turn in single precision
    hsl.s = static_cast<float>(Between(from.s, to.s, t, start, end));
    hsl.l = static_cast<float>(Between(from.l, to.l, t, start, end));
    return GradientHslToRgb(hsl, static_cast<int>(Between(qAlpha(a), qAlpha(b), t, start, end)));
}

}  // namespace

QRgb InterpolateLinear(QRgb a, QRgb b, float t, float start, float end) {
    if (start == end) return a;
    return EachByte(a, b, [=](int from, int to) { return Between(from, to, t, start, end); });
}

QRgb InterpolateFlatStart(QRgb a, QRgb, float, float, float) {
    return a;
}

QRgb InterpolateFlatMiddle(QRgb a, QRgb b, float, float start, float end) {
    if (start == end) return a;
    // Integer division, so 0 and 255 meet at 127.
    return EachByte(a, b, [](int from, int to) { return (from + to) / 2; });
}

QRgb InterpolateFlatEnd(QRgb a, QRgb b, float, float start, float end) {
    return start == end ? a : b;
}

QRgb InterpolateCosine(QRgb a, QRgb b, float t, float start, float end) {
    if (start == end) return a;
    constexpr float pi = 3.1415927f;
    const double part = (static_cast<double>(t) - start) / (static_cast<double>(end) - start);
    // Eases in and out: a quarter of the way gives about 0.146, so 0 to 200 yields 29. Rounding to
    // single precision makes this exactly 1 at the end despite the inexact pi, so that truncation
    // still yields b itself.
    const double ease = static_cast<float>((1 - std::cos(pi * part)) * 0.5);
    return EachByte(a, b, [=](int from, int to) { return from * (1 - ease) + to * ease; });
}

QRgb InterpolateHslClockwise(QRgb a, QRgb b, float t, float start, float end) {
    return InterpolateHsl(a, b, t, start, end, [](double rising) { return rising; });
}

QRgb InterpolateHslCounterClockwise(QRgb a, QRgb b, float t, float start, float end) {
    // Equal hues stay put; without the test they would make a whole turn backwards.
    return InterpolateHsl(a, b, t, start, end, [](double rising) { return rising > 0 ? rising - 1 : 0; });
}

// Hues exactly half a turn apart take the rising way, here and in InterpolateHslLongest.
QRgb InterpolateHslShortest(QRgb a, QRgb b, float t, float start, float end) {
    return InterpolateHsl(a, b, t, start, end,
                          [](double rising) { return rising <= 0.5 ? rising : rising - 1; });
}

// Equal hues have a rising distance of 0 and so go through a full turn backwards.
QRgb InterpolateHslLongest(QRgb a, QRgb b, float t, float start, float end) {
    return InterpolateHsl(a, b, t, start, end,
                          [](double rising) { return rising >= 0.5 ? rising : rising - 1; });
}

QRgb InterpolateReverse(QRgb a, QRgb b, float t, float start, float end) {
    // The colours are swapped but not the positions, so the segment starts at b and ends at a.
    return start == end ? a : InterpolateLinear(b, a, t, start, end);
}

const std::array<GradientMethod, kGradientMethods>& GradientMethods() {
    // A row's place is the number that stops and files store, so reordering would change existing
    // gradients, and kCosineMethod has to match its row. A missing row would still compile and
    // leave a null proc at the end.
    static const std::array<GradientMethod, kGradientMethods> methods{{
        {u"线性渐变"_s, InterpolateLinear},
        {u"平化起点值"_s, InterpolateFlatStart},
        {u"平化中间值"_s, InterpolateFlatMiddle},
        {u"平化终点值"_s, InterpolateFlatEnd},
        {u"余弦渐变"_s, InterpolateCosine},
        {u"HSL顺时针"_s, InterpolateHslClockwise},
        {u"HSL逆时针"_s, InterpolateHslCounterClockwise},
        {u"HSL最短值"_s, InterpolateHslShortest},
        {u"HSL最长值"_s, InterpolateHslLongest},
        {u"反向渐变"_s, InterpolateReverse},
    }};
    return methods;
}

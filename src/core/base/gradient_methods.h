#pragma once

#include <QRgb>
#include <QString>
#include <array>

// How the colour gets from one stop of a gradient to the next: from `a` at `start` to `b` at `end`, asked at
// `t` between them. Alpha goes the same way as the colour. A segment without length has only its start
// colour.
using InterpolateProc = QRgb (*)(QRgb a, QRgb b, float t, float start, float end);

QRgb InterpolateLinear(QRgb a, QRgb b, float t, float start, float end);
QRgb InterpolateFlatStart(QRgb a, QRgb b, float t, float start, float end);
QRgb InterpolateFlatMiddle(QRgb a, QRgb b, float t, float start, float end);
QRgb InterpolateFlatEnd(QRgb a, QRgb b, float t, float start, float end);
QRgb InterpolateCosine(QRgb a, QRgb b, float t, float start, float end);
QRgb InterpolateHslClockwise(QRgb a, QRgb b, float t, float start, float end);
QRgb InterpolateHslCounterClockwise(QRgb a, QRgb b, float t, float start, float end);
QRgb InterpolateHslShortest(QRgb a, QRgb b, float t, float start, float end);
QRgb InterpolateHslLongest(QRgb a, QRgb b, float t, float start, float end);
QRgb InterpolateReverse(QRgb a, QRgb b, float t, float start, float end);

// The methods in the order of every list that shows them: the row is the number that a stop stores.
struct GradientMethod {
    QString label;
    InterpolateProc proc;
};
constexpr int kGradientMethods = 10;
constexpr int kCosineMethod = 4;
const std::array<GradientMethod, kGradientMethods>& GradientMethods();

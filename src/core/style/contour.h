#pragma once

#include <QString>
#include <array>

#include "core/base/control_curve.h"
#include "core/base/status.h"

// The curve that shapes how an effect falls off. It begins straight.
struct Contour {
    ControlCurve curve{{{0, 0}, {128, 128}, {255, 255}}};
    int selected = -1;                             // an inner point of the curve, or none
    std::array<uchar, 256> table = curve.Table();  // what the effects read
    bool drawn = false;                            // the table was drawn free-hand; the curve is older

    int operator()(int level) const { return table[level]; }
    // Read from its far end, as the effects inside a selection do.
    int Mirrored(int level) const { return 255 - table[255 - level]; }
};

// "*.cpt" files hold the points: their number, the selected one, then x and y of each, all as little-endian
// numbers of 32 bits.
Status SaveCurveFile(const QString& path, const Contour& contour);
Result<Contour> LoadCurveFile(const QString& path);

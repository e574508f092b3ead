#pragma once

#include <QPoint>
#include <QRgb>
#include <memory>

class CGradient;

// How a shape is painted: what the shape panel and the shape bar set. The enumerations are rows of their
// lists.
struct ShapeLook {
    enum Source { Foreground, Background, OutlineGradient };
    enum Fill { NoFill, SolidFill, GradientFill };
    enum Kind { Square, Cone, Circle, Polygon, Linear };

    bool outlined = true;
    bool closed = true;
    bool showsNodes = true;
    int outlineWidth = 1;
    int outlineSource = Foreground;
    int fill = NoFill;

    QRgb outlineColor = qRgb(0, 0, 0);
    QRgb fillColor = qRgb(0, 0, 0);
    QRgb nodeColor = qRgb(0, 0, 0);

    // Never changed, only replaced, so that copies can share them. Where there is none, the colour is black.
    std::shared_ptr<const CGradient> outlineGradient;
    std::shared_ptr<const CGradient> fillGradient;
    int gradientKind = Square;
    int gradientAngle = 0;  // linear: at 0 the colours run upwards, and more turns them against the clock
    QPoint gradientOffset;  // of the gradient's centre from the middle of the shape

    int mode = 0;       // row of ModeList::Shape; counts when the shape is merged
    int opacity = 100;  // per cent
    bool antiAlias = false;

    bool operator==(const ShapeLook&) const = default;
};

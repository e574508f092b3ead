#pragma once

#include <QImage>
#include <QPoint>
#include <QStringList>
#include <vector>

#include "core/base/gradient.h"

// A gradient laid over an area in one of six styles. Each pixel's colour is worked out by itself, so there
// are no holes at any size.
struct GradientFill {
    enum Style { Linear, Rectangle, Triangle, Polygon, Circle, Flower };
    // For a layer of its own the colours are opaque, and the triangle and the polygon (unless it is a box)
    // lose their rim. For a change of what is there they keep the gradient's alpha.
    enum Family { NewLayer, Change };

    CGradient gradient;
    int style = Polygon;
    Family family = NewLayer;
    int angle = 90;  // of the linear style: where it runs to, 0 up and 90 to the right
    bool reverse = false;
    int centreX = 50;  // of the other styles: percent from the left and from the top
    int centreY = 50;
    QRgb baseColor = qRgb(255, 255, 255);
    int colorMix = 0;             // percent of the base colour in every colour
    std::vector<QPoint> outline;  // of the polygon; the corner of its box comes to lie on the picture's
};

// In the order of the styles.
QStringList GradientStyleNames();

// The gradient in its style, transparent beside its shape. Null without memory.
QImage RenderGradient(const QSize& size, const GradientFill& fill);

// The styles, drawn over the whole target; pixels beside the shape stay. Rectangle, triangle and polygon run
// from the centre to the sides, circle and flower from the rim to the centre.
void DrawLinearGradient(QImage& target, const GradientFill& fill);
void DrawRectangleGradient(QImage& target, const GradientFill& fill);
void DrawTriangleGradient(QImage& target, const GradientFill& fill);
void DrawPolygonGradient(QImage& target, const GradientFill& fill);
void DrawCircleGradient(QImage& target, const GradientFill& fill);
void DrawFlowerGradient(QImage& target, const GradientFill& fill);

// The box between the outermost corners of an outline.
QRect OutlineBox(const std::vector<QPoint>& outline);
// The outline that runs round a box.
std::vector<QPoint> OutlineOf(const QRect& box);
// Whether an outline only runs along a line, give or take the trembling of a hand.
bool IsStraight(const std::vector<QPoint>& outline);
// Whether it runs from one end to the other of such a line that is level or upright.
bool IsLevelOrUpright(const std::vector<QPoint>& outline);

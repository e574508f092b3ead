#pragma once

#include <QPointF>
#include <QRectF>
#include <QSize>

#include "core/base/gradient.h"

// Where things lie in a gradient control: a strip of colours along the longer side, and beside it a triangle
// for each stop and a small square for the start and the end. Crowded triangles take turns in two rows.
class GradientBar {
  public:
    enum Side { RightOrTop, LeftOrBottom };

    QSize size;
    bool shown[2] = {true, false};  // the sides that show stops

    bool IsVertical() const { return size.width() <= size.height(); }

    // Pixels along the bar: the first and the last one of the strip stand for 0 and 1.
    double PosToPixel(float position) const { return kEdge + position * (Length() - 1); }
    float PixelToPos(double pixel) const;
    double Along(QPointF point) const { return IsVertical() ? point.y() : point.x(); }
    double Across(QPointF point) const { return IsVertical() ? point.x() : point.y(); }

    QRectF StripRect() const;
    // The place of a stop's triangle, or of the start's or end's square, on one side.
    QRectF GetPegRect(const CGradient& gradient, int index, Side side) const;
    // 0, or 1 for a stop that had to give way to its neighbour.
    int GetPegRow(const CGradient& gradient, int index) const;

    // The stop under a point. The squares lie over the triangles, and a lower index over a higher one.
    int HitTest(const CGradient& gradient, QPointF point) const;

  private:
    static constexpr int kEdge = 5;  // what is left free at both ends

    double Length() const;
    double Thickness() const { return IsVertical() ? size.width() : size.height(); }
    QRectF Rect(Side side, double from, double to, double near, double far) const;
};

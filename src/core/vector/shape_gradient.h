#pragma once

#include <QPolygonF>
#include <vector>

#include "core/vector/shape_look.h"

// Which of the 256 colours of a gradient fill each pixel of a shape gets.
class ShapeGradient {
  public:
    // `outline` and `centre` are in the pixels that are painted.
    ShapeGradient(const ShapeLook& look, const QPolygonF& outline, QPointF centre);

    // For `count` pixels of a row, from `first` to the right.
    void Indices(QPoint first, int count, uchar* indices) const;

  private:
    void MeasureRays(const QPolygonF& outline);
    // How far a point lies on the way from the centre to the side of the box, 0 … 1, across and down.
    QPointF BoxShares(double dx, double dy) const;
    double ConeShare(double dx, double dy) const;
    double RayLength(double dx, double dy) const;

    int m_kind;
    QPointF m_centre;
    QRectF m_box;  // from the centre
    QPointF m_direction;
    double m_before = 0, m_behind = 0;  // how far the outline reaches in it, either way from the centre
    std::vector<double> m_rays;         // from the centre to the outline, all the way round
};

#pragma once

#include <QImage>
#include <array>
#include <functional>
#include <span>

#include "core/vector/shape.h"
#include "core/vector/shape_gradient.h"

class CObjSelect;

// Turns a shape into pixels: first the fill, and the outline over it. The window and the merge both come
// here, so that what is merged is what was seen.
class ShapeRenderer {
  public:
    // The pixels are those of the canvas at a zoom.
    explicit ShapeRenderer(const CShape& shape, double zoom = 1);

    // Holds all that is painted.
    QRect Bounds() const;
    bool PaintsNothing() const { return !m_look.outlined && !IsFilled(); }

    // Hands out `area` in tiles (premultiplied, without the shape's opacity), on all processors.
    void ForEachTile(const QRect& area,
                     const std::function<void(QPoint place, const QImage& tile)>& use) const;

  private:
    bool IsFilled() const { return m_look.fill != ShapeLook::NoFill && m_outline.size() > 2; }
    void DrawFill(QImage& tile, QPoint place) const;
    void DrawOutline(QImage& tile, QPoint place) const;

    ShapeLook m_look;
    QPolygonF m_outline;
    double m_pen;
    QPointF m_penOffset;  // a point is a pixel's corner, and the pen's middle lies in that pixel
    bool m_smooth;
    ShapeGradient m_gradient;
    std::array<QRgb, 256> m_fillColors;
    std::array<QRgb, 256> m_outlineColors;
};

// Merges a shape into a layer's picture, inside its selection, by the shape's mode and opacity. `place` is
// where the layer lies on the canvas.
void Rasterize(const CShape& shape, QImage& picture, QPoint place, const CObjSelect& selection);

// Whether any of a shape would be merged into a layer with this place on the canvas: on a canvas pixel that
// `counts`, if that is asked.
bool MeetsLayer(const CShape& shape, const QRect& layer, const CObjSelect& selection,
                const std::function<bool(QPoint)>& counts = {});

// Whether a painted picture that lies over some shapes, at `place` on the canvas, would lose more than a
// twentieth of its pixels to them if they lay over it.
bool WouldBeHidden(const QImage& painted, QPoint place, std::span<const CShape> shapes);

/*
 * Keeps a shape's pixels between repaints and applies the opacity only when they are drawn. Draw
 * compares what it is given with what Render last stored, and renders again when they differ or
 * when the visible part leaves the kept one. The zoom of 0 at the start matches no real one, so
 * the first Draw renders.
 */
#include "core/vector/shape_sprite.h"

#include <QPainter>
#include <algorithm>
#include <new>

#include "core/picture/picture.h"
#include "core/vector/shape_renderer.h"

constexpr QMargins kBeyondWindow(256, 256, 256, 256);

void ShapeSprite::Draw(QPainter& painter, const CShape& shape, double zoom, const QRect& visible) {
    const bool isSame = zoom == m_zoom && shape.look == m_shape.look && shape.scale == m_shape.scale &&
                        shape.Outline() == m_shape.Outline();
    const QRect needed = m_bounds & visible;
    if (!isSame || (!needed.isEmpty() && !m_place.contains(needed))) Render(shape, zoom, visible);
    painter.setOpacity(shape.look.opacity / 100.0);
    painter.drawImage(m_place.topLeft(), m_picture);
    painter.setOpacity(1);
}

void ShapeSprite::Render(const CShape& shape, double zoom, const QRect& visible) {
    const ShapeRenderer renderer(shape, zoom);
    m_shape = shape;
    m_zoom = zoom;
    m_bounds = renderer.Bounds();
    // The margin lets the view scroll up to 256 pixels before tiles are drawn again; a shape out
    // of sight keeps no pixels.
    m_place = m_bounds.intersects(visible) ? m_bounds & (visible + kBeyondWindow) : QRect();
    if (m_picture.size() != m_place.size())
        m_picture = QImage(m_place.size(), QImage::Format_ARGB32_Premultiplied);
    if (m_picture.isNull()) return;
    // bits() may detach the image, so it is called once here, before several threads copy into it.
    const Rows rows(reinterpret_cast<QRgb*>(m_picture.bits()), m_picture.bytesPerLine(), m_place.width(),
                    m_place.height());
    try {
        renderer.ForEachTile(m_place, [&](QPoint at, const QImage& tile) {
            at -= m_place.topLeft();
            for (int y = 0; y < tile.height(); ++y)
                std::copy_n(reinterpret_cast<const QRgb*>(tile.constScanLine(y)), tile.width(),
                            rows[at.y() + y] + at.x());
        });
    } catch (const std::bad_alloc&) {
        *this = {};  // the next repaint tries again
    }
}

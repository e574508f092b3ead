#pragma once

#include <QPoint>
#include <QRect>
#include <vector>

#include "core/select/mask_bitmap.h"

// How a new shape meets the selection that is there. Without a selection every mode acts as New.
enum class Combine { New, Add, Subtract, Intersect, Exclude };

// The selection of a layer: a mask in the layer's pixels that can combine with shapes, knows its edge for the
// blinking border and its outlines, and keeps a copy of itself as last completed, from which feathering starts.
class CObjSelect : public CMaskBitmap {
  public:
    // Removes the selection.
    void Clear();

    // `shape` holds 255 where it is. An intersection keeps partly selected values only with a rectangle.
    void CombineWith(const CMaskBitmap& shape, Combine mode, bool isRectangle = false);

    // Rectangles, ellipses and polygons in layer pixels; nothing beyond `bounds` is ever selected.
    void SelectRect(const QRect& rect, Combine mode, const QRect& bounds);
    void SelectEllipse(const QRect& rect, Combine mode, const QRect& bounds);
    void SelectPolygon(const std::vector<QPoint>& points, Combine mode, const QRect& bounds);

    // Selects what was not selected inside a layer of this size; partly selected pixels become 0 or 255.
    void Invert(const QSize& layer);

    // Union with, and removal of, the pixels of another mask that are fully selected.
    void AddMask(const CMaskBitmap& other);
    void SubtractMask(const CMaskBitmap& other);

    // Whether a layer pixel is selected: above 128.
    bool HitTest(QPoint point) const { return ValueAt(point.x(), point.y()) > 128; }

    // Every finished change of the mask ends here: finds the edge pixels (a selection with three or fewer is
    // removed) and, unless the change is a softening of the same selection, refreshes the backup.
    void Finish(bool softened = false);
    const CMaskBitmap& Backup() const { return m_backup; }

    // Pixels above 126 that touch one that is not, in mask coordinates, top row first.
    const std::vector<QPoint>& EdgePixels() const { return m_edge; }
    // The edge pixels as chains of neighbours; worked out at each call.
    std::vector<std::vector<QPoint>> TraceOutlines() const;

    // Where the magic wand was last clicked, in layer pixels; (-1, -1) without a click.
    QPoint seed{-1, -1};

  private:
    void FindEdge();

    CMaskBitmap m_backup;
    std::vector<QPoint> m_edge;
};

// The rectangle that new selections of a layer are held to: the layer enlarged by its own size on each side.
inline QRect SelectionBounds(const QSize& layer) {
    return QRect(-layer.width(), -layer.height(), 3 * layer.width(), 3 * layer.height());
}

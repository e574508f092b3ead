#pragma once

#include <QImage>
#include <QPoint>
#include <QRect>
#include <vector>

#include "core/base/status.h"
#include "core/select/mask_bitmap.h"

// How a new shape meets the selection that is there. Without a selection every mode acts as New.
enum class Combine { New, Add, Subtract, Intersect, Exclude };

// The selection of a layer: a mask in the layer's pixels that can combine with shapes, soften and reshape
// itself, knows its edge for the blinking border, and keeps a copy of itself as last
// completed, from which feathering starts. Each family of operations has a file of its own beside this one.
class CObjSelect : public CMaskBitmap {
  public:
    // Removes the selection.
    void Clear();

    // `shape` holds 255 where it is. An intersection keeps partly selected values only with a rectangle;
    // otherwise, and in an exclusion, `selected` is the value from which a pixel counts as selected before.
    void CombineWith(const CMaskBitmap& shape, Combine mode, bool isRectangle = false, int selected = 128);

    // Rectangles, ellipses and polygons in layer pixels; nothing beyond `bounds` is ever selected.
    void SelectRect(const QRect& rect, Combine mode, const QRect& bounds);
    void SelectEllipse(const QRect& rect, Combine mode, const QRect& bounds);
    // Fails, and changes nothing, with fewer than three points.
    Status SelectPolygon(const std::vector<QPoint>& points, Combine mode, const QRect& bounds);

    // Selects what was not selected inside a layer of this size; partly selected pixels become 0 or 255.
    void Invert(const QSize& layer);

    // Union with, and removal of, the pixels of another mask that are fully selected.
    void AddMask(const CMaskBitmap& other);
    void SubtractMask(const CMaskBitmap& other);

    // Whether a layer pixel is selected: above 128.
    bool HitTest(QPoint point) const { return ValueAt(point.x(), point.y()) > 128; }

    // modify.cpp. Given its layer's bounds, a selection counts as going on behind the edges that cut it off.

    // Blurs the edge inwards, `radius` pixels deep. A second call starts again from the backup, so it does
    // not add up. A selection that would not survive it is refused and stays.
    Status Feather(int radius, const QRect& layer = {});
    Status Smooth(int radius, const QRect& layer = {}) { return Feather(radius, layer); }
    // Takes the softening back.
    void Unfeather();
    // Moves every edge outward by `amount` pixels, or inward for a negative one. Changes nothing when nothing
    // would be left.
    void Expand(int amount, const QRect& layer = {});
    // Replaces the selection by a ring of about `width` pixels along its edge.
    void MakeBorder(int width);

    // magic_wand.cpp

    // Selects the connected pixels whose colour is like that of the clicked one.
    void MagicWand(QPoint point, int tolerance, const QImage& layer, Combine mode);
    // The click that the whole selection comes from, so that it can be repeated with another tolerance;
    // (-1, -1) when it was made or changed in another way.
    QPoint seed{-1, -1};

    // reshape.cpp

    // Turns clockwise by whole degrees about the middle.
    void Rotate(int degrees);
    // Resamples the selection into another rectangle.
    void ScaleTo(const QRect& place);

    // selection_file.cpp

    // "*.SEL" files: the place and the raw mask. A file that can't be used leaves the selection as it was.
    Status SaveToFile(const QString& path) const;
    Status LoadFromFile(const QString& path);

    // Every finished change of the mask ends here: finds the edge pixels (a selection with three or fewer is
    // removed) and, unless the change is a softening of the same selection, refreshes the backup.
    void Finish(bool softened = false);
    const CMaskBitmap& Backup() const { return m_backup; }

    // Pixels above 126 that touch one that is not, in mask coordinates, top row first.
    const std::vector<QPoint>& EdgePixels() const { return m_edge; }

  private:
    void FindEdge();

    CMaskBitmap m_backup;
    std::vector<QPoint> m_edge;
};

// The rectangle that new selections of a layer are held to: the layer enlarged by its own size on each side.
inline QRect SelectionBounds(const QSize& layer) {
    return QRect(-layer.width(), -layer.height(), 3 * layer.width(), 3 * layer.height());
}

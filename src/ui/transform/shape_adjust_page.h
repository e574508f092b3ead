#pragma once

#include <QImage>
#include <QWidget>

#include "core/transform/shape_adjustment.h"

class MeshView;

// The page of the unified adjustment with the mesh and the radial effects.
class CShapeAdjustPage : public QWidget {
  public:
    // `ground` is what lies under a selection, beyond whose box nothing is bent; null without one.
    explicit CShapeAdjustPage(const QImage& ground);

    // What the page tries its values on.
    void SetThumbnail(const QImage& thumbnail);
    const ShapeAdjustment& Shape() const { return m_shape; }

  private:
    void Preview();

    ShapeAdjustment m_shape;
    int m_edgesRow;
    int m_frontRow;
    QImage m_thumbnail;
    MeshView* m_view;
};

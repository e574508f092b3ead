#pragma once

#include <QImage>
#include <QWidget>
#include <vector>

#include "core/transform/mesh_warp.h"

// Shows a picture as a mesh bends it, with room around it to pull. The mouse moves a point of the mesh, or
// bends all four sides of a cell.
class MeshView : public QWidget {
  public:
    // Whoever else changes the mesh calls update.
    explicit MeshView(Mesh& mesh, QWidget* parent = nullptr);

    void SetPicture(const QImage& picture);
    // What is bent beyond the picture's own edges is lost, and where it leaves them free, this shows.
    void SetGround(const QImage& ground) { m_ground = ground; }
    // Where a place of the mesh lies in the widget.
    QPointF ToWidget(QPointF place) const;

  protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

  private:
    QRect Area() const;  // of the mesh while it is untouched
    QPointF ToMesh(QPointF point) const;
    int HitTestHandle(QPointF point) const;  // -1 for none
    void DrawMesh(QPainter& painter) const;

    struct Held {
        int index;
        QPointF away;  // from the mouse
    };

    Mesh& m_mesh;
    QImage m_picture;
    QImage m_ground;  // null when the picture may grow
    QImage m_fitted;  // to the area
    std::vector<Held> m_held;
};

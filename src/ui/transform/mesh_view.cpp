/*
 * Draws a picture bent by a mesh and lets the mouse pull the mesh. Places in the mesh are
 * fractions of Area, a centred box, and ToWidget and ToMesh convert between them and widget
 * pixels. A press fills m_held with the points to move, each move writes them straight into the
 * caller's mesh and repaints, and a release empties the list. The picture scaled to the area is
 * kept in m_fitted between paints.
 */
#include "ui/transform/mesh_view.h"

#include <QMouseEvent>
#include <QPainter>
#include <QStyle>
#include <algorithm>

#include "core/base/geometry.h"
#include "core/transform/lay_back.h"
#include "core/transform/rescale.h"
#include "ui/look/checkerboard.h"
#include "ui/look/style.h"

namespace {

constexpr double kAreaShare = 0.6;  // of the widget
constexpr double kReach = 10;       // of the mouse for a point
constexpr double kEdge = 2;         // so far points stay inside the widget

}  // namespace

// Only a reference to the mesh is kept, so it must outlive the view. Mouse tracking brings moves
// without a button, which set the cursor.
MeshView::MeshView(Mesh& mesh, QWidget* parent) : QWidget(parent), m_mesh(mesh) {
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    setMouseTracking(true);
}

void MeshView::SetPicture(const QImage& picture) {
    m_picture = picture;
    m_fitted = QImage();
    update();
}

QRect MeshView::Area() const {
    // A 400 × 200 picture in a 500 × 500 widget gets 300 × 150. The least size of 2 × 2 keeps
    // ToMesh from dividing by zero.
    const QSize fitted = m_picture.size().scaled(size() * kAreaShare, Qt::KeepAspectRatio).expandedTo({2, 2});
    return QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, fitted, rect());
}

QPointF MeshView::ToWidget(QPointF place) const {
    const QRect area = Area();
    return {area.x() + place.x() * area.width(), area.y() + place.y() * area.height()};
}

QPointF MeshView::ToMesh(QPointF point) const {
    const QRect area = Area();
    // Places outside 0 to 1 are allowed, but the point stays within the widget: with a width of
    // 500 and an area from 100 to 400, a mouse at 600 counts as 498 and gives about 1.33.
    return {(std::clamp(point.x(), kEdge, width() - kEdge) - area.x()) / area.width(),
            (std::clamp(point.y(), kEdge, height() - kEdge) - area.y()) / area.height()};
}

int MeshView::HitTestHandle(QPointF point) const {
    // The first point within reach wins by index, even if a later one is nearer.
    for (int i = 0; i < Mesh::kPoints; ++i)
        if (const auto place = m_mesh.Point(i); place && PointDistanceExact(ToWidget(*place), point) < kReach)
            return i;
    return -1;
}

void MeshView::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.fillRect(rect(), house::kCanvas);
    const QRect area = Area();
    // SetPicture empties m_fitted and resizing the widget changes the area, so both lead to a new
    // scaling; dragging a point does not.
    if (m_fitted.size() != area.size()) m_fitted = Rescale(m_picture, area.size(), Resampling::CatmullRom);
    Warped warped = MeshWarp(m_fitted, m_mesh);
    // Laid back on the ground, the result is as large as the area again, so its place returns to
    // zero.
    if (!m_ground.isNull() && !m_mesh.IsUntouched()) {
        QImage whole = Rescale(m_ground, area.size(), Resampling::CatmullRom);
        LayBackVisible(whole, warped.picture, warped.place);
        warped = {whole, {}};
    }
    const QRect result(area.topLeft() + warped.place, warped.picture.size());
    painter.fillRect(result, Checkerboard());
    painter.drawImage(result, warped.picture);
    painter.setPen(house::kLine);
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
    DrawMesh(painter);
}

void MeshView::DrawMesh(QPainter& painter) const {
    painter.setPen(Qt::red);
    painter.setRenderHint(QPainter::Antialiasing);
    for (const Mesh::Cell cell : m_mesh.DrawingOrder()) {
        const Mesh::Sides sides = m_mesh.SidesOf(cell, m_picture.size());
        for (QPolygonF side : {sides.lower, sides.upper, sides.left, sides.right}) {
            for (QPointF& point : side) point = ToWidget(point) + QPointF(0.5, 0.5);
            painter.drawPolyline(side);
        }
    }
    painter.setRenderHint(QPainter::Antialiasing, false);
    for (int i = 0; i < Mesh::kPoints; ++i) {
        if (!m_mesh.Point(i)) continue;
        // Around a point at 100 the square covers 95 to 105, with the outline one pixel inside,
        // from 96 to 104.
        const QRect square(ToWidget(*m_mesh.Point(i)).toPoint() - QPoint(5, 5), QSize(11, 11));
        painter.fillRect(square, Qt::white);
        painter.drawRect(square.adjusted(1, 1, -2, -2));
    }
}

void MeshView::mousePressEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    const QPointF mouse = event->position();
    const auto hold = [&](int index) {
        // The distance to the mouse is kept, so a point gripped three pixels off its centre does
        // not jump.
        if (const auto place = m_mesh.Point(index)) m_held.push_back({index, ToWidget(*place) - mouse});
    };
    m_held.clear();
    m_mesh.chosen = HitTestHandle(mouse);
    if (m_mesh.chosen >= 0)
        hold(m_mesh.chosen);
    else if (const auto cell = m_mesh.CellAt(ToMesh(mouse), m_picture.size()))
        std::ranges::for_each(m_mesh.PlaceHandles(*cell, ToMesh(mouse), m_picture.size()), hold);
    update();
}

void MeshView::mouseMoveEvent(QMouseEvent* event) {
    // If the release never arrived here, the next move without the button ends the drag.
    if (!event->buttons().testFlag(Qt::LeftButton)) m_held.clear();
    if (m_held.empty())
        return setCursor(HitTestHandle(event->position()) >= 0 ? Qt::SizeAllCursor : Qt::ArrowCursor);
    for (const Held& held : m_held) m_mesh.MovePoint(held.index, ToMesh(event->position() + held.away));
    update();
}

void MeshView::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton) m_held.clear();
}

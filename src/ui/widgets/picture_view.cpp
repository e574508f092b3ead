/*
 * Frame works out where the picture lies, and painting, the overlay and the mouse all derive their
 * coordinates from it, so they agree. ToWidget maps picture pixels into that frame, and PixelAt
 * goes the other way. The picture scaled for the screen is kept in m_scaled and made anew in
 * paintEvent when it is missing or the frame has another size.
 */
#include "ui/widgets/picture_view.h"

#include <QMouseEvent>
#include <QPainter>
#include <algorithm>
#include <cmath>

#include "ui/look/checkerboard.h"
#include "ui/look/style.h"

PictureView::PictureView(QWidget* parent) : QWidget(parent) {
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    setMinimumSize(80, 60);
}

void PictureView::SetPicture(const QImage& picture) {
    m_picture = picture;
    // The size check in paintEvent can't tell a new picture of equal size from the old one, so the
    // scaled copy has to go here.
    m_scaled = QPixmap();
    update();
}

void PictureView::SetEnlarges(bool enlarges) {
    m_enlarges = enlarges;
    m_scaled = QPixmap();
    update();
}

void PictureView::SetOverlay(const std::function<void(QPainter&)>& paint) {
    m_overlay = paint;
    update();
}

QRectF PictureView::Frame() const {
    if (m_picture.isNull()) return {};
    const QRectF room = QRectF(rect()).adjusted(1, 1, -1, -1);
    // The tighter side decides. A picture of 1000 x 500 in a widget of 242 x 182 has room for 240
    // x 180, so the scale is 0.24, and it becomes 240 x 120 at (1, 31).
    double scale = std::min(room.width() / m_picture.width(), room.height() / m_picture.height());
    if (!m_enlarges) scale = std::min(scale, 1.0);
    // At least one dot wide and high, and on whole dots, so that its edge is sharp.
    const double width = std::max(1.0, std::round(m_picture.width() * scale));
    const double height = std::max(1.0, std::round(m_picture.height() * scale));
    return QRectF(room.x() + std::floor((room.width() - width) / 2),
                  room.y() + std::floor((room.height() - height) / 2), width, height);
}

QTransform PictureView::ToWidget() const {
    const QRectF frame = Frame();
    if (frame.isEmpty()) return {};
    // Width and height are scaled separately because Frame rounds each to whole dots, so the two
    // factors may differ slightly.
    return QTransform::fromTranslate(frame.x(), frame.y())
        .scale(frame.width() / m_picture.width(), frame.height() / m_picture.height());
}

QPoint PictureView::PixelAt(const QPointF& position) const {
    if (m_picture.isNull()) return {};
    const QPointF point = ToWidget().inverted().map(position);
    // Clamping keeps a drag that leaves the picture on its nearest edge pixel.
    return QPoint(std::clamp(static_cast<int>(std::floor(point.x())), 0, m_picture.width() - 1),
                  std::clamp(static_cast<int>(std::floor(point.y())), 0, m_picture.height() - 1));
}

void PictureView::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.fillRect(rect(), house::kCanvas);
    if (const QRectF frame = Frame(); !frame.isEmpty()) {
        const QSize size = (frame.size() * devicePixelRatioF()).toSize();
        if (m_scaled.size() != size) {
            // A big picture is first thinned out quickly to twice the size that is wanted.
            QImage picture = m_picture;
            // For 400 x 300 dots, a picture of 8000 x 6000 is first cut to 800 x 600, so the
            // smooth scaling has far fewer pixels to average.
            if (picture.width() > 4 * size.width() && picture.height() > 4 * size.height())
                picture = picture.scaled(2 * size, Qt::IgnoreAspectRatio, Qt::FastTransformation);
            m_scaled =
                QPixmap::fromImage(picture.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
        }
        if (m_scaled.hasAlphaChannel()) painter.fillRect(frame, Checkerboard());
        painter.drawPixmap(frame, m_scaled, QRectF(m_scaled.rect()));
        if (m_overlay) {
            painter.save();
            painter.setClipRect(frame);
            // Combined with the painter's transform, not put in its place; save and restore keep
            // it and the clip away from the border drawn last.
            painter.setTransform(ToWidget(), true);
            m_overlay(painter);
            painter.restore();
        }
    }
    painter.setPen(house::kLine);
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
}

void PictureView::mousePressEvent(QMouseEvent* event) {
    // With no picture the frame is empty and contains no point, so nothing can be pressed.
    if (event->button() != Qt::LeftButton || !Frame().contains(event->position())) return;
    m_held = true;
    emit Pressed(PixelAt(event->position()));
}

void PictureView::mouseMoveEvent(QMouseEvent* event) {
    if (m_held) emit Dragged(PixelAt(event->position()));
}

void PictureView::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton || !m_held) return;
    m_held = false;
    emit Released(PixelAt(event->position()));
}

/*
 * Draws the saturation and value plane and the hue strip, and turns mouse positions and arrow keys
 * into numbers from 0 to 1. Mouse and keys both end in the widget's Pick, which clamps, repaints
 * and emits Picked. SetColor and SetHue only store and repaint, so an owner can call them while it
 * handles Picked without starting a loop. The plane is kept as a picture, because painting it
 * pixel by pixel is needed only when the hue changes.
 */
#include "ui/widgets/color_field.h"

#include <QKeyEvent>
#include <QLinearGradient>
#include <QMouseEvent>
#include <QPainter>
#include <algorithm>

#include "core/picture/picture.h"
#include "ui/look/style.h"

namespace {

// The last pixel counts as 1, hence length - 1: with from 1 and length 262, position 1 gives 0 and
// position 262 gives 261 / 261. The clamp serves drags that leave the widget, and the max prevents
// a division by zero.
double Part(double position, int from, int length) {
    return std::clamp((position - from) / std::max(1, length - 1), 0.0, 1.0);
}

// One step of an arrow key; with Shift ten.
double KeyStep(const QKeyEvent* event, double step) {
    return event->modifiers() & Qt::ShiftModifier ? 10 * step : step;
}

}  // namespace

ColorField::ColorField(QWidget* parent) : QWidget(parent) {
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    setFocusPolicy(Qt::StrongFocus);
    setCursor(Qt::CrossCursor);
}

void ColorField::SetColor(double hue, double saturation, double value) {
    // The picture depends on the hue alone; saturation and value only move the ring. A null
    // picture tells paintEvent to build a new one.
    if (hue != m_hue) m_plane = QImage();
    m_hue = hue;
    m_saturation = saturation;
    m_value = value;
    update();
}

void ColorField::paintEvent(QPaintEvent*) {
    const QRect plane = Plane();
    if (m_plane.isNull()) {
        m_plane = NewPicture(plane.width(), plane.height());
        const Rows rows = WriteRows(m_plane);
        const QColor pure = QColor::fromHsvF(static_cast<float>(m_hue), 1, 1);
        const double red = pure.redF(), green = pure.greenF(), blue = pure.blueF();
        ForEachRow(plane.height(), [&](int y) {
            // Value falls from 255 in the top row to 0 in the bottom row, which is therefore
            // black.
            const double value = 255 * (1 - static_cast<double>(y) / (plane.height() - 1));
            for (int x = 0; x < plane.width(); ++x) {
                const double s = static_cast<double>(x) / (plane.width() - 1);
                // Each channel is mixed from white at s = 0 to the pure hue at s = 1, then scaled
                // by value. For red in the top row, s = 0.5 gives 255, 127, 127.
                rows[y][x] = qRgb(static_cast<int>(value * (1 - s + s * red)),
                                  static_cast<int>(value * (1 - s + s * green)),
                                  static_cast<int>(value * (1 - s + s * blue)));
            }
        });
    }
    QPainter painter(this);
    painter.drawImage(plane, m_plane);
    painter.setPen(hasFocus() ? house::kAccent : house::kLine);
    painter.drawRect(rect().adjusted(0, 0, -1, -1));

    painter.setRenderHint(QPainter::Antialiasing);
    // Keeps the ring from painting over the frame when the colour lies at an edge.
    painter.setClipRect(plane);
    const QPointF point(plane.x() + m_saturation * (plane.width() - 1) + 0.5,
                        plane.y() + (1 - m_value) * (plane.height() - 1) + 0.5);
    // A wide dark ring under a narrow white one stays visible on light and dark colours alike.
    painter.setPen(QPen(QColor(0, 0, 0, 170), 3));
    painter.drawEllipse(point, 6, 6);
    painter.setPen(QPen(Qt::white, 1.5));
    painter.drawEllipse(point, 6, 6);
}

void ColorField::Pick(double saturation, double value) {
    // The arrow keys step past the ends without a check of their own and rely on this clamp.
    m_saturation = std::clamp(saturation, 0.0, 1.0);
    m_value = std::clamp(value, 0.0, 1.0);
    update();
    emit Picked(m_saturation, m_value);
}

void ColorField::PickAt(const QPointF& position) {
    const QRect plane = Plane();
    Pick(Part(position.x(), plane.x(), plane.width()), 1 - Part(position.y(), plane.y(), plane.height()));
}

void ColorField::mousePressEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton) PickAt(event->position());
}

void ColorField::mouseMoveEvent(QMouseEvent* event) {
    // The event's button is not set for a move, so the buttons held down are asked instead.
    if (event->buttons() & Qt::LeftButton) PickAt(event->position());
}

void ColorField::keyPressEvent(QKeyEvent* event) {
    // A hundredth of the range, or a tenth with Shift.
    const double step = KeyStep(event, 0.01);
    switch (event->key()) {
        case Qt::Key_Left:
            return Pick(m_saturation - step, m_value);
        case Qt::Key_Right:
            return Pick(m_saturation + step, m_value);
        case Qt::Key_Up:
            return Pick(m_saturation, m_value + step);
        case Qt::Key_Down:
            return Pick(m_saturation, m_value - step);
        default:
            QWidget::keyPressEvent(event);
    }
}

HueStrip::HueStrip(QWidget* parent) : QWidget(parent) {
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    setFocusPolicy(Qt::StrongFocus);
}

void HueStrip::SetHue(double hue) {
    m_hue = hue;
    update();
}

void HueStrip::paintEvent(QPaintEvent*) {
    const QRect strip = Strip();
    QLinearGradient hues(strip.topLeft(), strip.bottomLeft());
    // The hue runs from 360 degrees at the top to 0 at the bottom, so i = 1 is 300 and i = 3 is
    // 180. The remainder turns 360 into 0, as fromHsv takes hues up to 359. Between neighbouring
    // stops only one RGB channel changes, so seven stops are enough.
    for (int i = 0; i <= 6; ++i) hues.setColorAt(i / 6.0, QColor::fromHsv((360 - i * 60) % 360, 255, 255));
    QPainter painter(this);
    painter.fillRect(strip, hues);
    painter.setPen(hasFocus() ? house::kAccent : house::kLine);
    // drawRect covers one pixel more than the rectangle's size, so this frame runs just outside
    // the strip.
    painter.drawRect(strip.adjusted(-1, -1, 0, 0));

    // Two small pointers leave the hue itself uncovered.
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(house::kText);
    // Hue 1 is at the top. The 0.5 aims at the middle of the pixel row.
    const double y = strip.y() + (1 - m_hue) * (strip.height() - 1) + 0.5;
    const double left = strip.left() - 1, right = strip.right() + 2;
    painter.drawPolygon(QPolygonF({{left - 4, y - 4}, {left + 1, y}, {left - 4, y + 4}}));
    painter.drawPolygon(QPolygonF({{right + 4, y - 4}, {right - 1, y}, {right + 4, y + 4}}));
}

void HueStrip::Pick(double hue) {
    // The hue stops at the ends and does not wrap round, although both are red.
    m_hue = std::clamp(hue, 0.0, 1.0);
    update();
    emit Picked(m_hue);
}

void HueStrip::mousePressEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton)
        Pick(1 - Part(event->position().y(), Strip().y(), Strip().height()));
}

void HueStrip::mouseMoveEvent(QMouseEvent* event) {
    if (event->buttons() & Qt::LeftButton)
        Pick(1 - Part(event->position().y(), Strip().y(), Strip().height()));
}

void HueStrip::keyPressEvent(QKeyEvent* event) {
    // One degree, or ten with Shift.
    const double step = KeyStep(event, 1 / 360.0);
    switch (event->key()) {
        case Qt::Key_Up:
            return Pick(m_hue + step);
        case Qt::Key_Down:
            return Pick(m_hue - step);
        default:
            QWidget::keyPressEvent(event);
    }
}

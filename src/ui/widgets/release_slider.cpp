/*
 * Follows the left button's hold on the slider. The flag is set before LetGo is emitted, so
 * whoever hears the signal already finds Released() true.
 */
#include "ui/widgets/release_slider.h"

#include <QMouseEvent>
#include <QWheelEvent>

CReleaseSliderCtrl::CReleaseSliderCtrl(Qt::Orientation orientation, QWidget* parent)
    : QSlider(orientation, parent) {}

void CReleaseSliderCtrl::mousePressEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton) m_released = false;
    QSlider::mousePressEvent(event);
}

void CReleaseSliderCtrl::mouseReleaseEvent(QMouseEvent* event) {
    QSlider::mouseReleaseEvent(event);
    // The second press of a double click never reaches mousePressEvent, so its release finds the
    // flag still set and emits no second LetGo.
    if (event->button() != Qt::LeftButton || m_released) return;
    m_released = true;
    emit LetGo();
}

void CReleaseSliderCtrl::mouseDoubleClickEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton) emit NeutralWanted();
}

void CReleaseSliderCtrl::wheelEvent(QWheelEvent* event) {
    const QPoint turn = event->angleDelta();
    m_wheel += turn.y() ? turn.y() : turn.x();
    const int steps = m_wheel / 120;
    // The rest is kept for the next event: two turns of 80 make one step and leave 40.
    m_wheel -= steps * 120;
    const bool pages = event->modifiers() & (Qt::ControlModifier | Qt::ShiftModifier);
    setValue(value() + steps * (pages ? pageStep() : singleStep()));
    event->accept();
}

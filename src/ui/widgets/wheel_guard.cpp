/*
 * Watches the events of the whole application and decides for each wheel event on a scrolled page
 * whether the control under the pointer may have it. A notch that reaches the page itself is
 * remembered by its place, and those that follow close by count as the same scrolling.
 */
#include "ui/widgets/wheel_guard.h"

#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QScrollArea>
#include <QScrollBar>
#include <QWheelEvent>

#include "ui/widgets/radial_ctrl.h"

namespace {

constexpr int kRestingHand = 12;  // pixels that the pointer may stray between two notches

bool IsTurned(const QObject* control) {
    return qobject_cast<const QAbstractSpinBox*>(control) || qobject_cast<const CRadialCtrl*>(control) ||
           (qobject_cast<const QAbstractSlider*>(control) && !qobject_cast<const QScrollBar*>(control));
}

bool IsOnScrolledPage(const QWidget* control) {
    for (; control && !control->isWindow(); control = control->parentWidget())
        if (qobject_cast<const QScrollArea*>(control->parentWidget())) return true;
    return false;
}

}  // namespace

WheelGuard::WheelGuard(QObject* parent) : QObject(parent) {
    qApp->installEventFilter(this);
}

bool WheelGuard::eventFilter(QObject* watched, QEvent* event) {
    if (!watched->isWidgetType()) return false;
    auto* control = static_cast<QWidget*>(watched);
    // Polish comes before a widget is first shown. StrongFocus still allows Tab and click but not
    // the wheel.
    if (event->type() == QEvent::Polish && control->focusPolicy() == Qt::WheelFocus &&
        (qobject_cast<QAbstractSpinBox*>(control) || qobject_cast<QComboBox*>(control)))
        control->setFocusPolicy(Qt::StrongFocus);
    if (event->type() == QEvent::MouseButtonPress) m_scrolledAt.reset();
    if (event->type() != QEvent::Wheel || !IsOnScrolledPage(control)) return false;

    const QPointF at = static_cast<QWheelEvent*>(event)->globalPosition();
    if (qobject_cast<QScrollArea*>(control->parentWidget())) m_scrolledAt = at;
    // Across and down are added: 8 and 4 pixels make 12 and still count as resting.
    const bool scrolling = m_scrolledAt && (at - *m_scrolledAt).manhattanLength() <= kRestingHand;
    const bool passes =
        IsTurned(control) ? scrolling || !control->hasFocus() : qobject_cast<QComboBox*>(control) != nullptr;
    if (!passes) return false;
    // Returning true keeps the event from the control, and as it is ignored Qt offers it to the
    // parent next, up to the page.
    event->ignore();
    return true;
}

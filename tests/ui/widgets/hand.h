/*
 * Builds Qt mouse, key and wheel events and hands them straight to a widget, with positions in its
 * own coordinates. Delivery is by sendEvent, so the handlers have run when a call returns. The
 * window system is passed by: nothing here chooses the widget under the pointer or turns two
 * clicks into a double click, so callers name the widget and the event.
 */
#pragma once

#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QWheelEvent>
#include <QWidget>

// A user's hand for tests: events as the window system would send them.
namespace hand {

inline void Mouse(QWidget* widget, QEvent::Type type, const QPointF& at,
                  Qt::MouseButton button = Qt::LeftButton) {
    // The event names the button that changed and those still held. A release holds none; a move
    // changes none but holds the button, so Move is always a drag with the left button.
    const bool up = type == QEvent::MouseButtonRelease;
    const bool moves = type == QEvent::MouseMove;
    QMouseEvent event(type, at, widget->mapToGlobal(at), moves ? Qt::NoButton : button,
                      up ? Qt::MouseButtons() : Qt::MouseButtons(button), Qt::NoModifier);
    QApplication::sendEvent(widget, &event);
}
inline void Press(QWidget* widget, const QPointF& at) {
    Mouse(widget, QEvent::MouseButtonPress, at);
}
inline void Move(QWidget* widget, const QPointF& at) {
    Mouse(widget, QEvent::MouseMove, at);
}
inline void Release(QWidget* widget, const QPointF& at) {
    Mouse(widget, QEvent::MouseButtonRelease, at);
}
inline void Click(QWidget* widget, const QPointF& at) {
    Press(widget, at);
    Release(widget, at);
}
inline void DoubleClick(QWidget* widget, const QPointF& at) {
    Click(widget, at);
    // Takes the place of the second press, as in Qt's own order: press, release, double click,
    // release.
    Mouse(widget, QEvent::MouseButtonDblClick, at);
    Release(widget, at);
}

inline void Key(QWidget* widget, int key, const QString& text = QString(), Qt::KeyboardModifiers with = {}) {
    QKeyEvent press(QEvent::KeyPress, key, with, text);
    QApplication::sendEvent(widget, &press);
    QKeyEvent release(QEvent::KeyRelease, key, with, text);
    QApplication::sendEvent(widget, &release);
}
inline void Type(QWidget* widget, const QString& text) {
    // Qt's codes for Latin letters are those of the capitals, so "a" is sent as Key_A while its
    // text stays small.
    for (const QChar c : text) Key(widget, c.toUpper().unicode(), c);
}
inline void Wheel(QWidget* widget, int notches) {
    const QPointF middle = QRectF(widget->rect()).center();
    // Qt counts 120 to a notch; positive notches turn the wheel away from the user.
    QWheelEvent event(middle, widget->mapToGlobal(middle), QPoint(), QPoint(0, 120 * notches), Qt::NoButton,
                      Qt::NoModifier, Qt::NoScrollPhase, false);
    QApplication::sendEvent(widget, &event);
}

}  // namespace hand

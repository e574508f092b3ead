#include "ui/widgets/tool_bar_ex.h"

#include <QAbstractButton>
#include <QMouseEvent>

CToolBarEx::CToolBarEx(const QString& title, QWidget* parent) : QToolBar(title, parent) {
    setAllowedAreas(Qt::LeftToolBarArea | Qt::RightToolBarArea);
    setContextMenuPolicy(Qt::PreventContextMenu);  // the main window's menu would offer to hide it
}

void CToolBarEx::mouseDoubleClickEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton || !isMovable()) return;
    // A button that can't be used lets its clicks through.
    if (qobject_cast<QAbstractButton*>(childAt(event->position().toPoint()))) return;
    const bool tearOff = !isFloating();
    const QPoint place = mapToGlobal(QPoint(24, 24));
    setWindowFlags(tearOff ? Qt::Tool | Qt::FramelessWindowHint : Qt::Widget);
    if (tearOff) {
        move(place);
        adjustSize();
    }
    show();
    emit topLevelChanged(tearOff);
}

#pragma once

#include <QAbstractSpinBox>
#include <QApplication>

// A number that is being typed counts from now on. Whatever follows from it (a preview, a message) then
// happens before a command or a menu starts, not inside it.
inline void FinishEntry() {
    if (auto* number = qobject_cast<QAbstractSpinBox*>(QApplication::focusWidget())) number->interpretText();
}

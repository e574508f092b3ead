#pragma once

#include <QWidget>

// A control that nothing reads with the present choices is grey, and its tool tip says why.
inline void EnableIfRead(QWidget* control, bool isRead, const QString& whyNot) {
    control->setEnabled(isRead);
    control->setToolTip(isRead ? QString() : whyNot);
}

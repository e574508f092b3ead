#pragma once

#include <QIcon>
#include <QStyle>

// The sign beside a message: what it tells, what it asks, what went wrong. Null for other pictures.
QIcon MessageIcon(QStyle::StandardPixmap which);

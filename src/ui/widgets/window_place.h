#pragma once

#include <QPoint>
#include <QRect>

// Where in `room` a window of this size hides least of `keepFree`; of such places, the one nearest to it.
QPoint PlaceBeside(const QRect& keepFree, const QSize& window, const QRect& room);

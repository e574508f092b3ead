#pragma once

#include <QRect>

class CVEMOView;
class QWidget;

// Moves a window that is about to open to where it hides least of other dialogs and of a part of the canvas,
// and rather over the panels than over the menus.
void MoveBeside(QWidget& window, const CVEMOView& view, const QRect& canvas);

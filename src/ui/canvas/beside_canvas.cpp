/*
 * Turns a rectangle of the canvas into the part of it seen on the screen, and places a window
 * beside that.
 */
#include "ui/canvas/beside_canvas.h"

#include "ui/canvas/view.h"
#include "ui/widgets/window_place.h"

void MoveBeside(QWidget& window, const CVEMOView& view, const QRect& canvas) {
    const QWidget* shown = view.viewport();
    const QPoint corner = shown->mapToGlobal(QPoint());
    const QRect seen = view.Map().ToView(QRectF(canvas)).toAlignedRect() & shown->rect();
    // The window needs its final size before a place is sought for it.
    window.adjustSize();
    MoveBeside(window, seen.translated(corner), corner.y());
}

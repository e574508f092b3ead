/*
 * Scrolls by the pointer's last step, taken backwards so that the picture follows, and zooms about
 * the pressed point.
 */
#include "ui/tools/navigate/navigation_tools.h"

#include "ui/canvas/view.h"

void ToolHand::Move(const CanvasEvent& event) {
    const QPoint last = m_last;
    m_last = event.view;
    View().ScrollBy(last - event.view);
}

void ToolZoomIn::Press(const CanvasEvent& event) {
    View().ZoomIn(event.view);
}

void ToolZoomOut::Press(const CanvasEvent& event) {
    View().ZoomOut(event.view);
}

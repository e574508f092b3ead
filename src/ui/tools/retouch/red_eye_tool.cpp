/*
 * Turns one drag into a box around an eye and darkens the pupil there. The stored press doubles as
 * the sign that a drag is running: Box reads it, Paint draws only while it is set, and Release
 * ends it before the picture changes.
 */
#include "ui/tools/retouch/red_eye_tool.h"

#include <cstdlib>

#include "core/brush/red_eye.h"
#include "core/tools/tool_options.h"
#include "ui/canvas/layer_hints.h"
#include "ui/canvas/rubber_line.h"
#include "ui/canvas/view.h"
#include "ui/tools/change_at_once.h"

using namespace Qt::Literals::StringLiterals;

QRect ToolRedEye::Box() const {
    return QRectF(m_press->layer, m_mouse.layer).normalized().toRect();
}

void ToolRedEye::Move(const CanvasEvent& event) {
    m_mouse = event;
    Repaint();
}

void ToolRedEye::Release(const CanvasEvent& event) {
    constexpr int kLeastDrag = 3;  // pixels of the window
    if (!m_press) return;
    m_mouse = event;
    const QPoint way = event.view - m_press->view;
    // Box reads the press that Cancel clears, so both rectangles are taken first.
    const QRect eye = Box() & Layer().Bounds();
    const QRect box = QRect::span(m_press->canvas, event.canvas);
    Cancel();
    // A drag of 2 by 2 window pixels is still a click; 3 in one direction is enough.
    const bool isClick = std::abs(way.x()) < kLeastDrag && std::abs(way.y()) < kLeastDrag;
    if (HintBesideLayer(View(), box) || isClick) return;
    ChangeAtOnce(View(), u"红眼工具"_s, eye.center(), [&](QImage& picture, const CObjSelect& selection) {
        // An empty changed area is reported as no change.
        return !DarkenPupil(picture, selection, eye, Options().m_nRedEyePupilSize, Options().m_nRedEyeDarken)
                    .isEmpty();
    });
}

void ToolRedEye::Cancel() {
    m_press.reset();
    Repaint();
}

void ToolRedEye::Paint(QPainter& painter, const ViewMap&) {
    if (m_press) DrawRubberRect(painter, View().LayerMap().ToView(QRectF(Box())));
}

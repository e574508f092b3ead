/*
 * Turns a press, a drag and a release into one rectangle for UseBand, or passes them to Drag and
 * Drop when Grab takes the press. m_start decides between the two: it is set only while a band is
 * drawn, and both Release and Cancel empty it for the next press.
 */
#include "ui/tools/shape/band_tool.h"

#include <utility>

#include "ui/canvas/rubber_line.h"
#include "ui/tools/constrain.h"

void BandTool::Press(const CanvasEvent& event) {
    if (!Grab(event)) m_start = m_end = event.canvas;
}

void BandTool::Move(const CanvasEvent& event) {
    m_end = event.canvas;
    if (!m_start) Drag(event);
    Repaint();
}

void BandTool::Release(const CanvasEvent& event) {
    Repaint();
    if (const auto start = std::exchange(m_start, {}))
        UseBand(DraggedRect(*start, event.canvas), *start);
    else
        Drop();
}

void BandTool::Cancel() {
    m_start.reset();
    Repaint();
}

void BandTool::Paint(QPainter& painter, const ViewMap& map) {
    if (m_start && *m_start != m_end)
        DrawRubberRect(painter, map.ToView(QRectF(DraggedRect(*m_start, m_end))));
}

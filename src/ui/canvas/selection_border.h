#pragma once

#include <QImage>
#include <QPainter>
#include <QRegion>

#include "ui/canvas/canvas_tool.h"

// The blinking border of a selection, prepared for one place of the canvas in the window. Blinking repaints
// the border's own cells alone.
class SelectionBorder {
  public:
    // `layer` is where the selection's layer lies on the canvas.
    void Prepare(const CObjSelect& selection, QPoint layer, const ViewMap& map, const QSize& window);
    void Clear();

    bool IsEmpty() const { return m_cells.isEmpty(); }
    const QRegion& Cells() const { return m_cells; }
    void Blink() { m_phase = !m_phase; }
    // Paler when it does not count just now.
    void Paint(QPainter& painter, bool isPale = false) const;

  private:
    QImage m_phases[2];
    QRegion m_cells;
    bool m_phase = false;
};

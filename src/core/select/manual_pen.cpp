/*
 * Stamps ellipses along the mouse's way into one mask, then adds that mask to the selection or
 * subtracts it in a single step.
 */
#include "core/select/manual_pen.h"

#include <algorithm>
#include <cstdlib>

#include "core/select/shapes.h"

void ManualSelectionPen::MoveTo(QPoint point, CObjSelect& selection, const QRect& layer) {
    const qint64 dx = point.x() - m_last.x(), dy = point.y() - m_last.y();
    const int step = std::max(1, std::min(m_width, m_height) / 2);
    // With width 8 and height 4 the step is 2, so a move by (10, 3) gives 13 / 2 = 6 ellipses; the
    // shortest move still gives one.
    const qint64 count = std::max<qint64>(1, (std::abs(dx) + std::abs(dy)) / step);
    const QRect way = QRect(QPoint(std::min(m_last.x(), point.x()), std::min(m_last.y(), point.y())),
                            QPoint(std::max(m_last.x(), point.x()), std::max(m_last.y(), point.y())));
    CMaskBitmap line(way.adjusted(-m_width, -m_height, m_width, m_height) & layer);
    for (qint64 i = 1; i <= count; ++i) {
        // Counting from 1 skips the start, and the last ellipse lands exactly on `point`.
        const QPoint at = m_last + QPoint(static_cast<int>(dx * i / count), static_cast<int>(dy * i / count));
        line.Unite(EllipseMask(QRect(at.x() - m_width, at.y() - m_height, 2 * m_width, 2 * m_height), layer));
    }
    m_last = point;
    if (m_add)
        selection.CombineWith(line, Combine::Add);
    else
        selection.SubtractMask(line);
}

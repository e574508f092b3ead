/*
 * Strokes a path twice, solid and then dashed, and leaves the painter's state as it was.
 */
#include "ui/shell/rubber_line.h"

void DrawRubberLine(QPainter& painter, const QPainterPath& path) {
    painter.save();
    painter.setBrush(Qt::NoBrush);
    QPen pen(Qt::white, 1);
    // Keeps the line one pixel wide however the painter is scaled.
    pen.setCosmetic(true);
    painter.setPen(pen);
    painter.drawPath(path);
    pen.setColor(Qt::black);
    pen.setDashPattern({4, 4});
    painter.setPen(pen);
    painter.drawPath(path);
    painter.restore();
}

void DrawRubberRect(QPainter& painter, const QRectF& rect) {
    QPainterPath path;
    path.addRect(rect);
    DrawRubberLine(painter, path);
}

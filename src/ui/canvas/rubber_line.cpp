/*
 * Paints what tools lay over the picture: dashed lines, frames with handles, arrows and the hint.
 * Lines are drawn twice, light and dark, so that they stand out on any ground. The painter's state
 * is saved and restored around each drawing, so callers get their pen and brush back.
 */
#include "ui/canvas/rubber_line.h"

#include "ui/look/style.h"

void DrawRubberLine(QPainter& painter, const QPainterPath& path) {
    painter.save();
    painter.setBrush(Qt::NoBrush);
    QPen pen(Qt::white, 1);
    // Keeps the line one pixel wide whatever scale the painter has.
    pen.setCosmetic(true);
    painter.setPen(pen);
    painter.drawPath(path);
    // The black dashes go over the white line, 4 long and 4 apart, so white shows in the gaps; the
    // other way round white would cover them.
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

void DrawFrameLines(QPainter& painter, const QPainterPath& lines) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    // The dark line is wider, 3 against 1.2, and so leaves an edge of 0.9 on either side of the
    // white one.
    painter.strokePath(lines, QPen(QColor(0, 0, 0, 130), 3));
    painter.strokePath(lines, QPen(Qt::white, 1.2));
    painter.restore();
}

void DrawMeasureArrow(QPainter& painter, const QLineF& line) {
    constexpr double kHead = 10;
    // A line without length has no direction and would divide by zero, so its heads lie along x.
    // From (0,0) to (50,0), along is (10,0) and across (0,5): the first head has its tip at (0,0)
    // and its corners at (10,5) and (10,-5).
    const QPointF along = line.isNull() ? QPointF(kHead, 0) : (line.p2() - line.p1()) * kHead / line.length();
    const QPointF across = QPointF(-along.y(), along.x()) / 2;
    QPainterPath path(line.p1());
    path.lineTo(line.p2());
    for (const QLineF& head : {QLineF(line.p1(), line.p1() + along), QLineF(line.p2(), line.p2() - along)})
        path.addPolygon(QPolygonF({head.p1(), head.p2() + across, head.p2() - across, head.p1()}));
    DrawFrameLines(painter, path);
}

void DrawHandle(QPainter& painter, const QPointF& at, bool hot, double radius) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(QColor(0, 0, 0, 200), 1.4));
    painter.setBrush(hot ? house::kAccent : QColor(Qt::white));
    painter.drawEllipse(at, radius, radius);
    painter.restore();
}

constexpr QMargins kHintPadding(house::kMargin, house::kGap / 2, house::kMargin, house::kGap / 2);

QRect ToolHintPlace(const QFontMetrics& font, const QSize& window, const QString& text, bool atTop) {
    // Twice the padding is taken off each side: one part is given back around the text, the other
    // stays free towards the window's edge.
    const QRect room = QRect(QPoint(), window) - 2 * kHintPadding;
    const QSize size = font.boundingRect(room, Qt::TextWordWrap, text).size().grownBy(kHintPadding);
    const int top = atTop ? house::kMargin : window.height() - size.height() - house::kMargin;
    return QRect(QPoint((window.width() - size.width()) / 2, top), size);
}

void DrawToolHint(QPainter& painter, const QSize& window, const QString& text, bool atTop) {
    // The painter's own font is measured, so whoever asks ToolHintPlace beforehand has to pass the
    // same metrics to get the same place.
    const QRect place = ToolHintPlace(painter.fontMetrics(), window, text, atTop);
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(0, 0, 0, 170));
    painter.drawRoundedRect(place, house::kRound, house::kRound);
    painter.setPen(Qt::white);
    painter.drawText(place - kHintPadding, Qt::AlignCenter | Qt::TextWordWrap, text);
    painter.restore();
}

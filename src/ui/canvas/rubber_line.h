#pragma once

#include <QPainter>
#include <QPainterPath>

// The dashed line that tools draw over the picture: black dashes on white, readable on any photograph.
void DrawRubberLine(QPainter& painter, const QPainterPath& path);
void DrawRubberRect(QPainter& painter, const QRectF& rect);
// A dragged line with a head at either end.
void DrawMeasureArrow(QPainter& painter, const QLineF& line);

// A frame that can be taken hold of: its solid lines, and a round handle; the one under the mouse is `hot`.
// Points are in the view's window.
void DrawFrameLines(QPainter& painter, const QPainterPath& lines);
void DrawHandle(QPainter& painter, const QPointF& at, bool hot = false, double radius = 4.5);

// How a tool with something under way ends, or why nothing came of it: a light text on a dark ground at the
// lower edge of the window, or at the upper one.
void DrawToolHint(QPainter& painter, const QSize& window, const QString& text, bool atTop);
// Where it lies.
QRect ToolHintPlace(const QFontMetrics& font, const QSize& window, const QString& text, bool atTop = false);

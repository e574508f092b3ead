#pragma once

#include <QPainter>
#include <QPainterPath>

// The dashed line that tools draw over the picture: black dashes on white, readable on any photograph.
void DrawRubberLine(QPainter& painter, const QPainterPath& path);
void DrawRubberRect(QPainter& painter, const QRectF& rect);

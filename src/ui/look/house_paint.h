#pragma once

#include <QColor>
#include <QIcon>
#include <QPainter>
#include <QStyle>
#include <QStyleOption>

#include "ui/look/style.h"

// The strokes and colours of which HouseStyle makes its controls.

constexpr int kSliderHandle = 13;

inline bool Has(const QStyleOption* option, QStyle::StateFlag state) {
    return option->state & state;
}

QColor Mix(const QColor& a, const QColor& b, double part);

// What a control's state makes of the outline of everything that can be typed into or pressed, and of the
// faces of buttons, fields and their text.
QColor LineOf(const QStyleOption* option);
QColor FaceOf(const QStyleOption* option);
QColor FieldOf(const QStyleOption* option);
QColor InkOf(const QStyleOption* option);

void DrawBox(QPainter* painter, const QRectF& rect, const QColor& fill, const QColor& line,
             double round = house::kRound);
void DrawChevron(QPainter* painter, const QRectF& rect, Qt::ArrowType direction, const QColor& color,
                 double size);
void DrawCross(QPainter* painter, const QRectF& rect, const QColor& color, double size);
void DrawTick(QPainter* painter, const QRectF& box, const QColor& color);
// Tabs of pages and of documents: a line towards the page, coloured under the chosen one.
void DrawTab(QPainter* painter, const QStyleOption* option, bool chosen, bool pageIsAbove = false);
void DrawSlider(const QStyleOptionSlider* option, QPainter* painter, const QRect& handle);

// The buttons on a panel's title, sharp at every scale.
QIcon TitleIcon(QStyle::StandardPixmap which);

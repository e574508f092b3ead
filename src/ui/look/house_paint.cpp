/*
 * Paints the parts of controls: boxes, chevrons, crosses, ticks, tabs, sliders and title icons.
 * LineOf, FaceOf, FieldOf and InkOf turn the state in a style option into a colour, mostly by
 * moving a house colour towards another with Mix, and the caller hands such colours to the drawing
 * functions. No state is kept between calls. Functions that change the painter's pen, brush or
 * transform save and restore it, so they can be called in any order.
 */
#include "ui/look/house_paint.h"

#include <algorithm>
#include <cmath>

// A `part` of 0 gives `a` and 1 gives `b`. Fractions are cut off, so halfway from 0 to 255 is 127.
// Alpha is not mixed: the result is opaque.
QColor Mix(const QColor& a, const QColor& b, double part) {
    const auto mix = [part](int x, int y) { return static_cast<int>(x + (y - x) * part); };
    return QColor(mix(a.red(), b.red()), mix(a.green(), b.green()), mix(a.blue(), b.blue()));
}

void DrawBox(QPainter* painter, const QRectF& rect, const QColor& fill, const QColor& line, double round) {
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(line.alpha() ? QPen(line, 1) : QPen(Qt::NoPen));
    painter->setBrush(fill);
    // A pen one pixel wide covers half a pixel on both sides of its path. Moved in by 0.5, the
    // outline fills whole pixels and stays inside `rect`.
    painter->drawRoundedRect(rect.adjusted(0.5, 0.5, -0.5, -0.5), round, round);
    painter->restore();
}

QColor LineOf(const QStyleOption* option) {
    // The order decides when several states hold: disabled beats focus, and focus beats the mouse.
    if (!Has(option, QStyle::State_Enabled)) return Mix(house::kLine, house::kWindow, 0.5);
    if (Has(option, QStyle::State_HasFocus)) return house::kAccent;
    return Has(option, QStyle::State_MouseOver) ? Mix(house::kLine, house::kText, 0.35) : house::kLine;
}

QColor FaceOf(const QStyleOption* option) {
    if (!Has(option, QStyle::State_Enabled)) return Mix(house::kButton, house::kWindow, 0.6);
    // Pressed comes before On, so that a button that is already on still shows the press.
    if (Has(option, QStyle::State_Sunken)) return Mix(house::kButton, house::kLine, 0.55);
    if (Has(option, QStyle::State_On)) return house::kChosenRow;
    return Has(option, QStyle::State_MouseOver) ? QColor(0xf6, 0xf6, 0xf6) : house::kButton;
}

QColor FieldOf(const QStyleOption* option) {
    return Has(option, QStyle::State_Enabled) ? house::kField : Mix(house::kField, house::kWindow, 0.7);
}

QColor InkOf(const QStyleOption* option) {
    return Has(option, QStyle::State_Enabled) ? house::kText : Mix(house::kText, house::kWindow, 0.6);
}

void DrawChevron(QPainter* painter, const QRectF& rect, Qt::ArrowType direction, const QColor& color,
                 double size) {
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->translate(rect.center());
    // The stroke below points down, and positive angles turn clockwise on the screen: 90 makes it
    // point left. `size` is half its width, so 3.5 gives a chevron 7 wide and 3.5 high.
    painter->rotate(direction == Qt::UpArrow      ? 180
                    : direction == Qt::LeftArrow  ? 90
                    : direction == Qt::RightArrow ? -90
                                                  : 0);
    painter->setPen(QPen(color, 1.5, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter->setBrush(Qt::NoBrush);
    painter->drawPolyline(QPolygonF({{-size, -size / 2}, {0, size / 2}, {size, -size / 2}}));
    painter->restore();
}

void DrawCross(QPainter* painter, const QRectF& rect, const QColor& color, double size) {
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->translate(rect.center());
    painter->setPen(QPen(color, 1.5, Qt::SolidLine, Qt::RoundCap));
    painter->drawLine(QPointF(-size, -size), QPointF(size, size));
    painter->drawLine(QPointF(-size, size), QPointF(size, -size));
    painter->restore();
}

QIcon TitleIcon(QStyle::StandardPixmap which) {
    QIcon icon;
    for (const int side : {16, 32, 48}) {
        QPixmap pixmap(side, side);
        pixmap.fill(Qt::transparent);
        QPainter painter(&pixmap);
        // The shapes are given on a grid of 16 units. At 32 pixels the scale is 2, which doubles
        // the pen's width too, so the sizes look alike.
        painter.scale(side / 16.0, side / 16.0);
        if (which == QStyle::SP_TitleBarCloseButton || which == QStyle::SP_DockWidgetCloseButton) {
            DrawCross(&painter, QRectF(0, 0, 16, 16), house::kFaintText, 4);
        } else {
            painter.setRenderHint(QPainter::Antialiasing);
            painter.setPen(QPen(house::kFaintText, 1.3, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
            painter.drawPolyline(QPolygonF({{6, 5}, {6, 3.5}, {12.5, 3.5}, {12.5, 10}, {11, 10}}));
            painter.drawRect(QRectF(3.5, 6, 6.5, 6.5));
        }
        // Painting has to end before the icon takes the pixmap.
        painter.end();
        icon.addPixmap(pixmap);
    }
    return icon;
}

void DrawTab(QPainter* painter, const QStyleOption* option, bool chosen, bool pageIsAbove) {
    const QRectF rect = option->rect;
    if (Has(option, QStyle::State_MouseOver) && !chosen)
        DrawBox(painter, rect, house::kButton, Qt::transparent);
    const double thick = chosen ? 2 : 1;
    // QRectF::bottom() is the real edge, y + height, so the line covers the last `thick` rows of
    // the tab.
    painter->fillRect(
        QRectF(rect.left(), pageIsAbove ? rect.top() : rect.bottom() - thick, rect.width(), thick),
        chosen ? house::kAccent : house::kLine);
}

void DrawTick(QPainter* painter, const QRectF& box, const QColor& color) {
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(QPen(color, 1.8, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    const double w = box.width(), h = box.height();
    // The corners are shares of the box: in one of 16 pixels the tick turns at (6.88, 11.36).
    painter->drawPolyline(
        QPolygonF({box.topLeft() + QPointF(0.24 * w, 0.52 * h), box.topLeft() + QPointF(0.43 * w, 0.71 * h),
                   box.topLeft() + QPointF(0.77 * w, 0.31 * h)}));
    painter->restore();
}

void DrawSlider(const QStyleOptionSlider* option, QPainter* painter, const QRect& handle) {
    const bool across = option->orientation == Qt::Horizontal;
    const bool enabled = Has(option, QStyle::State_Enabled);
    const QRectF all = option->rect;
    const QPointF middle = QRectF(handle).center();
    // Half a handle is left free at both ends, because the handle's centre travels along the
    // groove and the handle must not leave the control.
    QRectF groove =
        across ? QRectF(all.left() + kSliderHandle / 2.0, middle.y() - 1.5, all.width() - kSliderHandle, 3)
               : QRectF(middle.x() - 1.5, all.top() + kSliderHandle / 2.0, 3, all.height() - kSliderHandle);
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(Qt::NoPen);
    painter->setBrush(enabled ? house::kLine : Mix(house::kLine, house::kWindow, 0.5));
    painter->drawRoundedRect(groove, 1.5, 1.5);

    // The coloured part runs from zero, or from the lowest value, to the handle.
    if (enabled) {
        // Zero is clamped into the range: -50 to 50 starts the colour at 0, 10 to 90 starts it at
        // 10. The position is then measured in ten-thousandths of the groove.
        const int from = std::clamp(0, option->minimum, option->maximum);
        const double length = across ? groove.width() : groove.height();
        double start = QStyle::sliderPositionFromValue(option->minimum, option->maximum, from, 10000,
                                                       option->upsideDown) /
                       10000.0 * length;
        if (across)
            start += groove.left();
        else
            start += groove.top();
        const double end = across ? middle.x() : middle.y();
        // The handle may stand on either side of the start, hence the smaller end and the absolute
        // length.
        QRectF part = across ? QRectF(std::min(start, end), groove.top(), std::abs(end - start), 3)
                             : QRectF(groove.left(), std::min(start, end), 3, std::abs(end - start));
        painter->setBrush(house::kAccent);
        painter->drawRoundedRect(part, 1.5, 1.5);
    }

    const bool held =
        option->activeSubControls & QStyle::SC_SliderHandle && Has(option, QStyle::State_Sunken);
    const bool strong = enabled && (held || Has(option, QStyle::State_HasFocus));
    painter->setPen(QPen(strong    ? house::kAccent
                         : enabled ? Mix(house::kLine, house::kText, 0.4)
                                   : house::kLine,
                         strong ? 2 : 1));
    painter->setBrush(enabled ? (held ? house::kButton : house::kField) : house::kButton);
    // The outline is centred on the circle, so the radius gives way to it: 5.5 with a pen of 2, or
    // 6 with a pen of 1, both reach 6.5, half of kSliderHandle.
    const double radius = (kSliderHandle - (strong ? 2 : 1)) / 2.0;
    painter->drawEllipse(middle, radius, radius);
    painter->restore();
}

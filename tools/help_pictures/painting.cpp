/*
 * Paints one evening scene in any size: sky, three hills, then a balloon with its basket, each
 * over what was painted before. All measures are shares of the canvas, so the parts keep their
 * places relative to each other when the size changes. The scene is painted four times as large
 * and scaled down at the end, which smooths the edges.
 */
#include <QLinearGradient>
#include <QPainter>
#include <QPainterPath>
#include <cmath>

#include "album.h"

namespace {

// `base` and `height` are shares of the picture's height, and y grows downwards, so a larger base
// lies lower. At x = 0 the first hill has 0.66 - 0.05 * 1.21, about 0.6 of the height. The path
// runs from one lower corner to the other, and filling closes it along the bottom.
QPainterPath Hill(QSize size, double base, double height, double phase) {
    QPainterPath path(QPointF(0, size.height()));
    for (int x = 0; x <= size.width(); ++x) {
        const double t = 6.0 * x / size.width() + phase;
        path.lineTo(x, size.height() * (base - height * (std::sin(t) + 0.5 * std::sin(2.3 * t))));
    }
    path.lineTo(size.width(), size.height());
    return path;
}

}  // namespace

QImage Painting(QSize size) {
    const QSize large = size * 4;
    QImage picture(large, QImage::Format_ARGB32);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    QLinearGradient sky(0, 0, 0, large.height());
    // The sky must come first and cover everything, since a new QImage holds undefined pixels.
    sky.setColorAt(0, QColor(92, 142, 190));
    sky.setColorAt(0.6, QColor(236, 206, 168));
    painter.fillRect(picture.rect(), sky);
    const struct {
        double base, height, phase;
        QColor color;
    } hills[] = {
        {0.66, 0.05, 1, {128, 146, 158}}, {0.76, 0.06, 3, {84, 112, 96}}, {0.9, 0.05, 5, {38, 58, 44}}};
    // The list goes from the farthest hill to the nearest, as each covers the one before.
    for (const auto& hill : hills) {
        painter.setBrush(hill.color);
        painter.drawPath(Hill(large, hill.base, hill.height, hill.phase));
    }

    const double r = large.height() * 0.2;
    const QPointF middle(large.width() * 0.62, large.height() * 0.34);
    QPainterPath balloon;
    balloon.addEllipse(middle, r, r);
    // The skirt starts half a radius below the middle, where the circle is 0.866 r wide to each
    // side. With 0.86 its corners lie just inside the outline and show no step.
    QPolygonF skirt{{middle.x() - 0.86 * r, middle.y() + 0.5 * r},
                    {middle.x() + 0.86 * r, middle.y() + 0.5 * r},
                    {middle.x() + 0.2 * r, middle.y() + 1.5 * r},
                    {middle.x() - 0.2 * r, middle.y() + 1.5 * r}};
    QPainterPath low;
    low.addPolygon(skirt);
    low.closeSubpath();
    // One united outline takes the gradient as a whole.
    balloon = balloon.united(low);
    QLinearGradient red(middle.x() - r, 0, middle.x() + r, 0);
    red.setColorAt(0, QColor(222, 72, 52));
    red.setColorAt(1, QColor(168, 34, 34));
    painter.fillPath(balloon, red);
    painter.fillRect(QRectF(middle.x() - 0.18 * r, middle.y() + 1.65 * r, 0.36 * r, 0.3 * r),
                     QColor(70, 46, 32));
    painter.end();
    return picture.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

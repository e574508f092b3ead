/*
 * Makes a brush that repeats a tile of four squares, white and light grey, `side` pixels each.
 */
#include "ui/look/checkerboard.h"

#include <QPainter>
#include <QPixmap>

QBrush Checkerboard(int side) {
    QPixmap tile(2 * side, 2 * side);
    tile.fill(Qt::white);
    QPainter painter(&tile);
    painter.fillRect(0, 0, side, side, QColor(204, 204, 204));
    painter.fillRect(side, side, side, side, QColor(204, 204, 204));
    return QBrush(tile);
}

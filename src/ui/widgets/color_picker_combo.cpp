/*
 * Fills a combo box with named colours, drawing each as an icon and keeping its number as the
 * item's data.
 */
#include "ui/widgets/color_picker_combo.h"

#include <QPainter>
#include <QPixmap>

#include "ui/look/style.h"

CColorPickerCombo::CColorPickerCombo(QWidget* parent) : QComboBox(parent) {
    setIconSize(QSize(36, 14));
}

void CColorPickerCombo::AddColor(QRgb color, const QString& name) {
    const qreal ratio = devicePixelRatioF();
    // Sized in device pixels: at ratio 2 the 36 by 14 icon gets 72 by 28, while the painting stays
    // in logical units.
    QPixmap swatch(iconSize() * ratio);
    swatch.setDevicePixelRatio(ratio);
    swatch.fill(Qt::transparent);  // what the colour leaves free is the distance to its name
    QPainter painter(&swatch);
    painter.setPen(house::kText);
    painter.setBrush(QColor::fromRgb(color));
    painter.drawRect(QRect(QPoint(0, 0), iconSize()).adjusted(0, 0, -5, -1));
    painter.end();
    addItem(QIcon(swatch), name, color);
}

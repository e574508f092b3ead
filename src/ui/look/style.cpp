/*
 * Sets the style, palette and font for the whole application, which takes ownership of the style
 * object.
 */
#include "ui/look/style.h"

#include <QApplication>
#include <QFont>

#include "ui/look/house_style.h"

using namespace Qt::Literals::StringLiterals;

void ApplyHouseStyle(QApplication& app) {
    auto* style = new HouseStyle;
    app.setStyle(style);
    QPalette palette;
    style->polish(palette);
    app.setPalette(palette);
    QFont font(u"Noto Sans CJK SC"_s);
    font.setPixelSize(house::kFontSize);
    app.setFont(font);
}

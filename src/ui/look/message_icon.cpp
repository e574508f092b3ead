/*
 * Paints the round signs for message boxes, a coloured disc with one letter. MessageIcon looks the
 * wanted kind up in a small table and adds the same drawing in four sizes to one icon; a kind that
 * is not in the table leaves the icon null.
 */
#include "ui/look/message_icon.h"

#include <QPainter>

#include "ui/look/style.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct Sign {
    QStyle::StandardPixmap which;
    QString letter;
    QColor color;
};

const Sign kSigns[] = {{QStyle::SP_MessageBoxInformation, u"i"_s, house::kAccent},
                       {QStyle::SP_MessageBoxQuestion, u"?"_s, house::kAccent},
                       {QStyle::SP_MessageBoxWarning, u"!"_s, QColor(0xb8, 0x7a, 0x1c)},
                       {QStyle::SP_MessageBoxCritical, u"×"_s, QColor(0xa8, 0x40, 0x38)}};

}  // namespace

QIcon MessageIcon(QStyle::StandardPixmap which) {
    QIcon icon;
    for (const Sign& sign : kSigns) {
        if (sign.which != which) continue;
        for (const int side : {32, 48, 64, 96}) {
            QPixmap picture(side, side);
            picture.fill(Qt::transparent);
            QPainter painter(&picture);
            painter.setRenderHint(QPainter::Antialiasing);
            // Everything below is measured on a grid of 32. At a side of 96 the factor is 3, so
            // the disc reaches from 3 to 93 and the letter grows along with it.
            painter.scale(side / 32.0, side / 32.0);
            painter.setPen(Qt::NoPen);
            painter.setBrush(sign.color);
            painter.drawEllipse(1, 1, 30, 30);
            QFont font = painter.font();
            font.setPixelSize(21);
            font.setBold(true);
            painter.setFont(font);
            painter.setPen(house::kField);
            painter.drawText(QRect(0, 0, 32, 32), Qt::AlignCenter, sign.letter);
            painter.end();
            icon.addPixmap(picture);
        }
    }
    return icon;
}

/*
 * Writes the pictures of the help pages as PNG files. KeepPair and KeepTile work on copies, so the
 * caller's picture can serve again, and both end in Keep, where a failed write stops the program.
 */
#include "album.h"

#include <QPainter>

#include "ui/look/style.h"

using namespace Qt::Literals::StringLiterals;

void Album::Keep(const QImage& picture, const QString& name) const {
    const QString path = folder.filePath(name + u".png"_s);
    // RGB888 drops the alpha channel, and quality 0 asks for the smallest file.
    if (!picture.convertToFormat(QImage::Format_RGB888).save(path, "PNG", 0))
        qFatal("cannot write %s", qPrintable(path));
}

void Album::KeepPair(const QImage& before, const Change& change, const QString& name) const {
    QImage after = before;
    change(after);
    // With halves of 101 pixels in 208, the second begins at 107, which leaves a gap of 6.
    QImage both(kWhole.width(), kHalf.height(), QImage::Format_ARGB32);
    both.fill(house::kField);
    QPainter painter(&both);
    painter.drawImage(0, 0, before);
    painter.drawImage(both.width() - after.width(), 0, after);
    painter.end();
    Keep(both, name);
}

void Album::KeepTile(QImage before, const Change& change, const QString& gallery,
                     const QString& caption) const {
    change(before);
    // Shrinks after the change, so the effect shrinks along with the picture.
    Keep(before.scaled(kHalf, Qt::IgnoreAspectRatio, Qt::SmoothTransformation), gallery + u'-' + caption);
}

/*
 * Draws each SVG figure of a folder onto its own white square and saves it as PNG; the figure
 * reader here also serves the brush tips.
 */
#include <QDir>
#include <QImageReader>
#include <QPainter>

#include "pictures.h"

using namespace Qt::Literals::StringLiterals;

QImage ReadFigure(const QString& path, int side) {
    QImageReader reader(path);
    reader.setScaledSize({side, side});
    return reader.read().convertToFormat(QImage::Format_ARGB32);
}

bool MakeShapes(const QString& folder, const QString& figures) {
    constexpr int kSide = 320, kMargin = 10;
    const QStringList names = QDir(figures).entryList({u"*.svg"_s}, QDir::Files, QDir::Name);
    for (const QString& name : names) {
        const QImage figure = ReadFigure(QDir(figures).filePath(name), kSide - 2 * kMargin);
        if (figure.isNull()) return false;
        QImage shape(kSide, kSide, QImage::Format_RGB32);
        shape.fill(Qt::white);
        // 300 pixels of figure and 10 of margin on each side make 320; see-through places stay
        // white.
        QPainter(&shape).drawImage(kMargin, kMargin, figure);
        if (!shape.save(QDir(folder).filePath(QString(name).replace(u".svg"_s, u".png"_s)))) return false;
    }
    // No figures count as failure.
    return !names.isEmpty();
}

#pragma once

#include <gtest/gtest.h>

#include <QImage>
#include <QProcess>
#include <QTemporaryDir>
#include <algorithm>

// Files that another program writes or reads, in a folder of their own.
struct WithOtherProgram : ::testing::Test {
    QString Path(const QString& name) const { return folder.filePath(name); }

    // What ImageMagick prints; it must have nothing to complain of.
    QByteArray Convert(const QString& words) const {
        QProcess process;
        process.setWorkingDirectory(folder.path());
        process.start(QStringLiteral("convert"), words.split(u' ', Qt::SkipEmptyParts));
        EXPECT_TRUE(process.waitForFinished() && process.exitCode() == 0) << words.toStdString();
        EXPECT_EQ(process.readAllStandardError().toStdString(), "") << words.toStdString();
        return process.readAllStandardOutput();
    }

    // The picture that it sees in a file.
    QImage Seen(const QString& name) const {
        return QImage::fromData(
            Convert(name + QStringLiteral(" -auto-orient -strip -colorspace sRGB PNG32:-")));
    }

    QTemporaryDir folder;
};

inline int Distance(QRgb a, QRgb b) {
    return std::max({std::abs(qRed(a) - qRed(b)), std::abs(qGreen(a) - qGreen(b)),
                     std::abs(qBlue(a) - qBlue(b)), std::abs(qAlpha(a) - qAlpha(b))});
}

inline int Distance(const QImage& a, const QImage& b) {
    if (a.size() != b.size()) return 256;
    int most = 0;
    for (int y = 0; y < a.height(); ++y)
        for (int x = 0; x < a.width(); ++x) most = std::max(most, Distance(a.pixel(x, y), b.pixel(x, y)));
    return most;
}

// An opaque picture with smooth colours and many different ones.
inline QImage Photo(int width = 64, int height = 64) {
    QImage picture(width, height, QImage::Format_ARGB32);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture.setPixel(x, y, qRgb(255 * x / width, 255 * y / height, 255 * (x + y) / (width + height)));
    return picture;
}

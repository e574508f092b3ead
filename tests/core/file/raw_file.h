#pragma once

#include <QBuffer>
#include <QByteArray>
#include <QImage>
#include <vector>

// A small file that is built like a camera's: a directory with a thumbnail, and below it one with the
// preview. Both are white in their top left quarter.

inline QByteArray JpegOf(const QSize& size) {
    QImage picture(size, QImage::Format_RGB32);
    picture.fill(Qt::darkCyan);
    for (int y = 0; y < size.height() / 2; ++y)
        for (int x = 0; x < size.width() / 2; ++x) picture.setPixel(x, y, 0xffffffff);
    QByteArray bytes;
    QBuffer buffer(&bytes);
    buffer.open(QBuffer::WriteOnly);
    picture.save(&buffer, "JPG");
    return bytes;
}

inline QByteArray RawFile(const QSize& thumbnail, const QSize& preview, int orientation = 1) {
    struct Field {
        quint16 tag, type;
        quint32 value;
    };
    const QByteArray small = JpegOf(thumbnail);
    const QByteArray large = JpegOf(preview);
    const auto number = [](quint32 value, int size) {
        return QByteArray(reinterpret_cast<const char*>(&value), size);  // as the machine has it: "II"
    };
    const auto directory = [&](const std::vector<Field>& fields) {
        QByteArray bytes = number(quint32(fields.size()), 2);
        for (const Field& field : fields)
            bytes += number(field.tag, 2) + number(field.type, 2) + number(1, 4) + number(field.value, 4);
        return bytes + number(0, 4);
    };
    constexpr quint32 kFirst = 8, kSecond = kFirst + 2 + 12 * 4 + 4, kData = kSecond + 2 + 12 * 3 + 4;
    const quint32 smallSize = quint32(small.size()), largeSize = quint32(large.size());
    return "II*" + QByteArray(1, 0) + number(kFirst, 4) +
           directory(
               {{274, 3, quint32(orientation)}, {330, 4, kSecond}, {513, 4, kData}, {514, 4, smallSize}}) +
           directory({{259, 3, 6}, {273, 4, kData + smallSize}, {279, 4, largeSize}}) + small + large;
}

// Bytes before the pictures.
inline qsizetype RawDirectories(const QByteArray& raw) {
    return raw.indexOf("\xff\xd8");
}

/*
 * Makes, converts and copies pictures, and hands out the row pointers for reading and writing
 * them. New memory comes from TakeImage with its pixels unset, and is then filled or copied in
 * parallel. Writing goes through WriteRows, which calls Detach first so that other copies keep
 * their pixels; ReadRows leaves shared memory shared.
 */
#include "core/picture/picture.h"

#include <QColorSpace>
#include <algorithm>
#include <cstring>
#include <new>

#include "core/picture/picture_memory.h"

bool IsPictureSize(qint64 width, qint64 height) {
    // The product needs 64 bits: 60000 × 60000 is 3,600,000,000, which the area limit then
    // refuses, while 60000 × 10000 is just allowed.
    return width > 0 && height > 0 && width <= kMaxPictureSide && height <= kMaxPictureSide &&
           width * height <= kMaxPictureArea;
}

QImage NewPicture(int width, int height, QRgb color) {
    if (!IsPictureSize(width, height)) return {};
    QImage picture = TakeImage(QSize(width, height), QImage::Format_ARGB32);
    if (picture.isNull()) return {};
    const Rows rows = WriteRows(picture);
    // Even the colour 0 has to be written, since the memory may still hold the pixels of an
    // earlier image.
    ForEachRow(height, [&](int y) { std::fill_n(rows[y], width, color); });
    return picture;
}

QImage ToPicture(const QImage& image) {
    if (image.format() == QImage::Format_ARGB32 || image.isNull()) return image;
    return image.convertToFormat(QImage::Format_ARGB32);
}

QImage CopyRect(const QImage& picture, const QRect& rect) {
    if (rect.isEmpty()) return {};
    if (rect == picture.rect()) return picture;
    QImage part = NewPicture(rect.width(), rect.height());
    TakeResolution(part, picture);
    const QRect inside = rect & picture.rect();
    if (part.isNull() || inside.isEmpty()) return part;
    const ConstRows from = ReadRows(picture);
    const Rows to = WriteRows(part);
    ForEachRow(inside.height(), [&](int y) {
        // If `rect` starts at x = -5, `inside` starts at 0 and its pixels land in column 5 of the
        // part; the columns before it keep the transparent 0 from NewPicture.
        std::memcpy(to[inside.top() - rect.top() + y] + inside.left() - rect.left(),
                    from[inside.top() + y] + inside.left(), sizeof(QRgb) * inside.width());
    });
    return part;
}

void Detach(QImage& picture) {
    if (picture.isNull() || picture.isDetached()) return;
    QImage own = TakeImage(picture.size(), picture.format());
    // Without memory the picture stays shared and unchanged; WriteRows notices that and throws.
    if (own.isNull()) return;
    own.setDotsPerMeterX(picture.dotsPerMeterX());
    own.setDotsPerMeterY(picture.dotsPerMeterY());
    own.setColorSpace(picture.colorSpace());
    if (picture.colorCount() > 0) own.setColorTable(picture.colorTable());
    uchar* to = own.bits();
    const uchar* from = picture.constBits();
    const qsizetype step = picture.bytesPerLine();
    ForEachBand(picture.height(), [&](int first, int end) {
        std::memcpy(to + first * step, from + first * step, step * (end - first));
    });
    // The old memory stays with the other copies. `own` ends with this function, which leaves the
    // picture as the only owner.
    picture = own;
}

void TakeResolution(QImage& picture, const QImage& from) {
    const QSize wanted(from.dotsPerMeterX(), from.dotsPerMeterY());
    // Equal values return before WriteRows, so a shared picture is not copied for nothing.
    if (picture.isNull() || wanted == QSize(picture.dotsPerMeterX(), picture.dotsPerMeterY())) return;
    WriteRows(picture);  // the toolkit would copy it on one processor, or lose it for want of memory
    picture.setDotsPerMeterX(wanted.width());
    picture.setDotsPerMeterY(wanted.height());
}

Rows WriteRows(QImage& picture) {
    Detach(picture);
    // The toolkit would make the picture null, and it may be a layer's.
    if (!picture.isNull() && !picture.isDetached()) throw std::bad_alloc();
    return Rows(reinterpret_cast<QRgb*>(picture.bits()), picture.bytesPerLine(), picture.width(),
                picture.height());
}

ConstRows ReadRows(const QImage& picture) {
    return ConstRows(reinterpret_cast<const QRgb*>(picture.constBits()), picture.bytesPerLine(),
                     picture.width(), picture.height());
}

#include "core/file/clipboard_picture.h"

#include <QMimeData>

#include "core/file/bmp_file.h"
#include "core/picture/picture.h"

QImage ClipboardPicture(const QMimeData& data) {
    const QImage image = qvariant_cast<QImage>(data.imageData());
    if (!IsPictureSize(image.width(), image.height())) return {};
    return OpaqueIfAlphaIsUnused(ToPicture(image));
}

#include "core/file/clipboard_picture.h"

#include <QImageReader>
#include <QMimeData>
#include <algorithm>

#include "core/base/memory.h"
#include "core/file/bmp_file.h"
#include "core/picture/picture.h"

namespace {

// The toolkit unpacks the picture in this process, and refuses one that needs more than its limit.
void AllowLargePictures() {
    constexpr qint64 kMegabyte = 1 << 20, kUsual = 128;
    constexpr qint64 kLargest = kMaxPictureArea * sizeof(QRgb) / kMegabyte + 1;
    const qint64 half = qint64(AvailableMemory()) / 2 / kMegabyte;
    QImageReader::setAllocationLimit(int(std::max(kUsual, std::min(kLargest, half))));
}

}  // namespace

QImage ClipboardPicture(const QMimeData& data) {
    // A program that hangs tells no kinds, and each one that it is asked for takes seconds.
    if (data.formats().isEmpty()) return {};
    AllowLargePictures();
    const QImage image = qvariant_cast<QImage>(data.imageData());
    if (!IsPictureSize(image.width(), image.height())) return {};
    return OpaqueIfAlphaIsUnused(ToPicture(image));
}

#include "core/file/clipboard_picture.h"

#include <QMimeData>
#include <algorithm>
#include <atomic>

#include "core/picture/picture.h"

namespace {

bool IsInvisible(const QImage& picture) {
    const ConstRows rows = ReadRows(picture);
    std::atomic<bool> visible{false};
    ForEachRow(rows.Height(), [&](int y) {
        if (!visible && std::any_of(rows[y], rows[y] + rows.Width(), [](QRgb c) { return qAlpha(c) != 0; }))
            visible = true;
    });
    return !visible;
}

}  // namespace

QImage ClipboardPicture(const QMimeData& data) {
    const QImage image = qvariant_cast<QImage>(data.imageData());
    if (!IsPictureSize(image.width(), image.height())) return {};
    QImage picture = ToPicture(image);
    if (IsInvisible(picture)) {
        const Rows rows = WriteRows(picture);
        ForEachRow(rows.Height(), [&](int y) {
            for (int x = 0; x < rows.Width(); ++x) rows[y][x] |= 0xff000000u;
        });
    }
    return picture;
}

// "*.SEL" files: origin x and y, width and height as little-endian 32-bit numbers, then the mask's bytes row
// by row from the top.

#include <QtEndian>
#include <cstring>

#include "core/base/safe_file.h"
#include "core/picture/picture.h"
#include "core/select/obj_select.h"

using namespace Qt::Literals::StringLiterals;

namespace {
constexpr int kHeader = 16;
}

// Only the place and the mask are written; the backup, the edge and the seed are not.
Status CObjSelect::SaveToFile(const QString& path) const {
    const int width = GetWidth(), height = GetHeight();
    QByteArray bytes(kHeader + static_cast<qsizetype>(width) * height, Qt::Uninitialized);
    const qint32 head[] = {GetOrigin().x(), GetOrigin().y(), width, height};
    qToLittleEndian<qint32>(head, 4, bytes.data());
    // Rows in memory can be padded beyond the mask's width, so they are copied one by one and lie
    // in the file without gaps.
    for (int y = 0; y < height; ++y)
        std::memcpy(bytes.data() + kHeader + static_cast<qsizetype>(y) * width, GetRow(y), width);
    return WriteSafely(path, bytes);
}

Status CObjSelect::LoadFromFile(const QString& path) {
    const Result<QByteArray> bytes = ReadWhole(path, kHeader + kMaxPictureArea);
    if (!bytes) return bytes.GetStatus();
    const auto broken = [&] { return Status::Failed(u"不是有效的选区文件：%1"_s.arg(path)); };
    if (bytes->size() < kHeader) return broken();
    qint32 head[4];
    qFromLittleEndian<qint32>(bytes->constData(), 4, head);
    const auto [x, y, width, height] = head;
    // A layer without a selection is saved as a size of nothing.
    if (width == 0 && height == 0 && bytes->size() == kHeader) return Status::Failed(u"没有发现选区"_s);
    // The size must match exactly: 10 by 5 pixels need 50 bytes after the header. The copying
    // below relies on this to stay within what was read. The product is taken in 64 bits so that
    // it can't overflow before the comparison.
    if (!IsPictureSize(width, height) || static_cast<qint64>(width) * height != bytes->size() - kHeader)
        return broken();
    constexpr int kFarthest = 2 * kMaxPictureSide;
    if (x < -kFarthest || x > kFarthest || y < -kFarthest || y > kFarthest) return broken();
    CObjSelect loaded;
    if (!loaded.CreateBlank(QRect(x, y, width, height))) return Status::Failed(u"内存不够，创建选区失败"_s);
    for (int row = 0; row < height; ++row)
        std::memcpy(loaded.GetRow(row), bytes->constData() + kHeader + static_cast<qsizetype>(row) * width,
                    width);
    // Rebuilds the edge and makes the loaded mask its own backup, so softening saved with it can't
    // be taken back. It also clears a mask with too few edge pixels, hence the check that follows.
    loaded.Finish();
    if (!loaded.IsValid()) return Status::Failed(u"没有发现选区"_s);
    *this = std::move(loaded);
    return {};
}

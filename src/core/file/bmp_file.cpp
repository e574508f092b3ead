/*
 * Takes bitmap headers apart by hand, for cases that the picture libraries don't cover. Header
 * copies the first 70 bytes of a file and answers by byte place; from its fields the functions
 * build a missing file header, count whether all rows fit into the file, unpack pixels by colour
 * masks, or correct the two stored lengths in place. OpaqueIfAlphaIsUnused works on a decoded
 * picture instead.
 */
#include "core/file/bmp_file.h"

#include <QFile>
#include <QtEndian>
#include <algorithm>
#include <atomic>
#include <bit>
#include <cerrno>

#include "core/base/safe_file.h"
#include "core/picture/picture.h"

namespace {

// Places in a file.
enum Place {
    kFileLength = 2,
    kPixelsStart = 10,
    kInfoLength = 14,
    kWidth = 18,
    kHeight = 22,
    kDepth = 28,
    kPacking = 30,
    kPixelsLength = 34,
    kDotsPerMeterX = 38,
    kDotsPerMeterY = 42,
    kColorsUsed = 46,
    kMasks = 54,
    kMasksEnd = 70
};
enum Packing { kPlain = 0, kThreeMasks = 3, kFourMasks = 6 };
constexpr int kFileHeader = 14;
constexpr int kOldestInfo = 12, kUsualInfo = 40, kInfoWithAlpha = 56;

class Header {
  public:
    // Filled up with zeros, so that every place can be read however short the file is; fields that
    // it lacks count as 0.
    explicit Header(const QByteArray& bytes) : m_bytes(bytes.leftJustified(kMasksEnd, '\0', true)) {}
    explicit Header(QIODevice& file) : Header(file.seek(0) ? file.read(kMasksEnd) : QByteArray()) {}

    // Fields are read with their sign, which lets a negative height through; masks have to be cast
    // back to unsigned.
    qint64 operator[](int place) const { return qFromLittleEndian<qint32>(m_bytes.constData() + place); }
    bool IsOldest() const { return (*this)[kInfoLength] < kUsualInfo; }
    int Depth() const {
        constexpr int kOldestDepth = 24;
        // The oldest info block stores width and height in two bytes each, so its depth comes four
        // bytes earlier.
        return qFromLittleEndian<quint16>(m_bytes.constData() + (IsOldest() ? kOldestDepth : int(kDepth)));
    }
    int Masks() const {
        const qint64 packing = IsOldest() ? qint64(kPlain) : (*this)[kPacking];
        // Three masks are announced, but a block of this length has room for a fourth, the alpha.
        if (packing == kThreeMasks) return (*this)[kInfoLength] >= kInfoWithAlpha ? 4 : 3;
        return packing == kFourMasks ? 4 : 0;
    }
    // Rows are filled up to whole groups of four bytes: 5 pixels of 24 bits are 120 bits, and 151
    // / 32 * 4 gives 16 bytes.
    qint64 RowBytes() const { return ((*this)[kWidth] * Depth() + 31) / 32 * 4; }

  private:
    QByteArray m_bytes;
};

QByteArray Little(qint64 number) {
    QByteArray bytes(4, '\0');
    qToLittleEndian(quint32(number), bytes.data());
    return bytes;
}

int Channel(quint32 pixel, quint32 mask, int otherwise) {
    if (mask == 0) return otherwise;
    const int shift = std::countr_zero(mask);
    // The mask 0x07e0 has a shift of 5 and a largest value of 63, so 32 becomes 32 * 255 / 63 =
    // 129. In 32 bits the product could overflow for wide masks.
    return int(quint64((pixel & mask) >> shift) * 255 / (mask >> shift));
}

bool IsInvisible(const QImage& picture) {
    const ConstRows rows = ReadRows(picture);
    std::atomic<bool> visible{false};
    ForEachRow(rows.Height(), [&](int y) {
        // Once a visible pixel is found, rows that begin later skip their scan. The flag only ever
        // turns true, so the order of the rows doesn't matter.
        if (!visible && std::any_of(rows[y], rows[y] + rows.Width(), [](QRgb c) { return qAlpha(c) != 0; }))
            visible = true;
    });
    return !visible;
}

}  // namespace

QImage OpaqueIfAlphaIsUnused(QImage picture) {
    if (!IsInvisible(picture)) return picture;
    const Rows rows = WriteRows(picture);
    ForEachRow(rows.Height(), [&](int y) {
        for (int x = 0; x < rows.Width(); ++x) rows[y][x] |= 0xff000000u;
    });
    return picture;
}

QByteArray WithBmpFileHeader(QIODevice& file) {
    if (!file.seek(0)) return {};
    // Zeros take the room of the absent header, so that the places count as in a whole file. Since
    // peek doesn't move on, readAll below still gets everything.
    const Header header(QByteArray(kFileHeader, '\0') + file.peek(kMasksEnd));
    const qint64 info = header[kInfoLength];
    constexpr qint64 kKnownInfos[] = {kOldestInfo, kUsualInfo, 52, kInfoWithAlpha, 64, 108, 124};
    // This field is made of the first four bytes of the file. The letters BM read as 19778 in its
    // lower half, so a bitmap that has its header matches no known length.
    if (std::ranges::count(kKnownInfos, info) == 0) return {};
    qint64 colors = header.IsOldest() ? 0 : header[kColorsUsed];
    if (colors <= 0) colors = header.Depth() <= 8 ? 1 << header.Depth() : 0;
    // Only the usual block is followed by masks; longer ones hold them inside. A plain bitmap of 8
    // bits with a full palette starts at 14 + 40 + 256 * 4 = 1078.
    const qint64 start = kFileHeader + info + (info == kUsualInfo ? 4 * header.Masks() : 0) +
                         colors * (header.IsOldest() ? 3 : 4);
    return "BM" + Little(kFileHeader + file.size()) + Little(0) + Little(start) + file.readAll();
}

bool IsWholeBmp(QIODevice& file) {
    const Header header(file);
    // Only rows of a known length can be counted.
    if (header.IsOldest() || (header[kPacking] != kPlain && header.Masks() == 0)) return true;
    const qint64 rows = std::abs(header[kHeight]);
    // Dividing avoids the overflow that a product with a damaged height could cause. The 3 lets
    // the last row lack the bytes that only fill it up.
    return rows > 0 && header.RowBytes() <= (file.size() + 3 - header[kPixelsStart]) / rows;
}

QImage ReadBmpWithMasks(QIODevice& file) {
    const Header header(file);
    const int depth = header.Depth();
    if (header.Masks() == 0 || (depth != 16 && depth != 32) ||
        !IsPictureSize(header[kWidth], std::abs(header[kHeight])) || !file.seek(header[kPixelsStart]))
        return {};
    QImage picture = NewPicture(int(header[kWidth]), int(std::abs(header[kHeight])));
    if (picture.isNull()) return {};
    quint32 masks[4] = {};
    for (int i = 0; i < header.Masks(); ++i) masks[i] = quint32(header[kMasks + 4 * i]);
    const qint64 rowBytes = header.RowBytes();
    // Where the file ends early, zeros take the place of the missing bytes, so the loop never
    // reads beyond them.
    const QByteArray bytes =
        file.read(rowBytes * picture.height()).leftJustified(rowBytes * picture.height(), '\0');
    // The bottom row comes first, unless the height is negative.
    const Rows rows = header[kHeight] < 0 ? WriteRows(picture) : WriteRows(picture).FromBottom();
    ForEachRow(rows.Height(), [&](int y) {
        const char* from = bytes.constData() + y * rowBytes;
        for (int x = 0; x < rows.Width(); ++x, from += depth / 8) {
            const quint32 pixel =
                depth == 16 ? qFromLittleEndian<quint16>(from) : qFromLittleEndian<quint32>(from);
            // With three masks the fourth stays 0, and the alpha becomes 255.
            rows[y][x] = qRgba(Channel(pixel, masks[0], 0), Channel(pixel, masks[1], 0),
                               Channel(pixel, masks[2], 0), Channel(pixel, masks[3], 255));
        }
    });
    if (header[kDotsPerMeterX] > 0) picture.setDotsPerMeterX(int(header[kDotsPerMeterX]));
    if (header[kDotsPerMeterY] > 0) picture.setDotsPerMeterY(int(header[kDotsPerMeterY]));
    return picture;
}

Status MendBmpLengths(const QString& path) {
    QFile file(path);
    // Without a buffer a failed write shows in put itself, not only when the file is closed.
    if (!file.open(QIODevice::ReadWrite | QIODevice::Unbuffered)) return WriteFailure(errno);
    const qint64 pixels = file.size() - Header(file)[kPixelsStart];
    const auto put = [&file](Place place, qint64 number) {
        return file.seek(place) && file.write(Little(number)) == 4;
    };
    return put(kFileLength, file.size()) && put(kPixelsLength, pixels) ? Status() : WriteFailure(errno);
}

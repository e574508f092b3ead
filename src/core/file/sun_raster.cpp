#include "core/file/sun_raster.h"

#include <QtEndian>
#include <array>

#include "core/file/bmp_file.h"
#include "core/picture/picture.h"

namespace {

enum Field { kMark, kWidth, kHeight, kBits, kLength, kKind, kPaletteKind, kPaletteBytes, kFields };
enum Kind { kPacked = 2, kRedFirst = 3 };

// A mark, one less than the count, and the byte; a count of one stands for the mark itself.
QByteArray Unpacked(const QByteArray& packed, qsizetype most) {
    constexpr char kRun = '\x80';
    QByteArray bytes;
    for (qsizetype i = 0; i < packed.size() && bytes.size() < most;) {
        const char byte = packed[i++];
        const int count = byte == kRun && i < packed.size() ? uchar(packed[i++]) + 1 : 1;
        bytes.append(count, count > 1 && i < packed.size() ? packed[i++] : byte);
    }
    return bytes;
}

}  // namespace

SunRaster::SunRaster(QIODevice& file) : m_file(file) {
    const QByteArray head = file.seek(0) ? file.read(4 * kFields) : QByteArray();
    if (head.size() != 4 * kFields) return;
    const auto field = [&head](Field which) { return qFromBigEndian<qint32>(head.constData() + 4 * which); };
    m_bits = field(kBits);
    m_kind = field(kKind);
    if (field(kMark) != 0x59a66a95 || (m_bits != 1 && m_bits != 8 && m_bits != 24 && m_bits != 32) ||
        field(kPaletteBytes) < 0 || field(kPaletteBytes) > file.size())
        return;
    m_palette = file.read(field(kPaletteBytes));
    if (field(kPaletteKind) != 1) m_palette.clear();
    m_size = QSize(field(kWidth), field(kHeight));
}

bool SunRaster::Read(QImage& picture) {
    const qsizetype step = (qsizetype(m_size.width()) * m_bits + 15) / 16 * 2,
                    length = step * m_size.height();
    const QByteArray bytes = m_kind == kPacked ? Unpacked(m_file.readAll(), length) : m_file.readAll();
    if (bytes.size() < length) return false;

    std::array<QRgb, 256> colors;
    const qsizetype count = m_palette.size() / 3;
    for (int i = 0; i < 256; ++i) {
        const int grey = m_bits > 1 ? i : i == 0 ? 255 : 0;
        const auto level = [&](int color) {
            return i < count ? uchar(m_palette.at(color * count + i)) : grey;
        };
        colors[i] = qRgb(level(0), level(1), level(2));
    }
    const Rows rows = WriteRows(picture);
    const int red = m_kind == kRedFirst ? 0 : 2, first = m_bits == 32 ? 1 : 0;
    ForEachRow(rows.Height(), [&](int y) {
        for (int x = 0; x < rows.Width(); ++x) {
            const auto* pixel = reinterpret_cast<const uchar*>(bytes.constData()) + y * step + x * m_bits / 8;
            const uchar* color = pixel + first;
            rows[y][x] = m_bits == 1   ? colors[*pixel >> (7 - x % 8) & 1]
                         : m_bits == 8 ? colors[*pixel]
                                       : qRgba(color[red], color[1], color[2 - red], first ? *pixel : 255);
        }
    });
    if (m_bits == 32) picture = OpaqueIfAlphaIsUnused(std::move(picture));
    return true;
}

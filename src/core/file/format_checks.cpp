/*
 * Reads the headers, pieces and packed runs of picture files by hand, to tell their sides, depth
 * or profile, to hand out corrected bytes, or to find out whether packed pixels are complete. The
 * functions don't call one another and share no state but the position of the device. Each seeks
 * to its own starting place, so they can be called in any order, but the device must allow
 * seeking. What can't be read gives an empty result, a lowest value or false; nothing is written
 * to the file.
 */
#include "core/file/format_checks.h"

#include <FreeImage.h>

#include <QtEndian>
#include <algorithm>
#include <climits>

QSize NamedSize(QIODevice& file, int format) {
    file.seek(0);
    const QByteArray head = file.read(1 << 16);
    // Beyond the bytes read it gives 0, which also ends the loops over GIF blocks below. The bytes
    // 01 02 are 258 with the high byte first and 513 with the low one first.
    const auto number = [&head](qsizetype at, int bytes, bool bigEndian) {
        quint32 value = 0;
        if (at < 0 || at + bytes > head.size()) return value;
        for (int i = 0; i < bytes; ++i)
            value |= quint32(uchar(head[at + (bigEndian ? bytes - 1 - i : i)])) << (8 * i);
        return value;
    };
    // A side above INT_MAX would turn negative in a QSize.
    const auto size = [](quint32 width, quint32 height) {
        return QSize(std::min<quint32>(width, INT_MAX), std::min<quint32>(height, INT_MAX));
    };
    switch (format) {
        case FIF_GIF: {
            // What counts is the first frame. Colours and blocks of remarks stand before it.
            qsizetype at = 13 + (head.size() > 10 && head[10] & 0x80 ? 3 << ((head[10] & 7) + 1) : 0);
            // A block of remarks is two bytes, then runs that each begin with their length, then a
            // zero. After the blocks comes the frame: one byte of mark, two each for left and top,
            // then its sides, hence 5 and 7.
            while (number(at, 1, false) == 0x21) {
                for (at += 2; number(at, 1, false) != 0;) at += 1 + number(at, 1, false);
                ++at;
            }
            return size(number(at + 5, 2, false), number(at + 7, 2, false));
        }
        case FIF_SGI:
            return size(number(6, 2, true), number(8, 2, true));
        case FIF_DDS:
            return size(number(16, 4, false), number(12, 4, false));
        case FIF_MNG:
            return size(number(16, 4, true), number(20, 4, true));
        case FIF_LBM: {
            const qsizetype at = head.indexOf("BMHD");
            return at < 0 ? QSize() : size(number(at + 8, 2, true), number(at + 10, 2, true));
        }
        case FIF_JP2: {
            const qsizetype at = head.indexOf("ihdr");
            return at < 0 ? QSize() : size(number(at + 8, 4, true), number(at + 4, 4, true));
        }
        case FIF_EXR: {
            // Left, top, right and bottom, the last two inside.
            const QByteArray mark("dataWindow\0box2i\0", 17);
            // The mark is followed by four bytes of length, then the numbers. When it is missing,
            // indexOf gives -1 and the sum falls one short of its least value, which the next line
            // tests.
            const qsizetype at = head.indexOf(mark) + mark.size() + 4;
            if (at < mark.size() + 4) return {};
            const auto side = [&](int from) {
                // Both ends count, so 0 to 1919 makes 1920. The wider type keeps the difference of
                // two extreme numbers from overflowing.
                return std::max<qint64>(0, qint64(qint32(number(at + from + 8, 4, false))) -
                                               qint32(number(at + from, 4, false)) + 1);
            };
            return size(quint32(side(0)), quint32(side(4)));
        }
        case FIF_J2K:
            // The picture's area begins at an offset on its grid: a grid of 1000 with an offset of
            // 200 leaves 800.
            return size(number(8, 4, true) - number(16, 4, true), number(12, 4, true) - number(20, 4, true));
        default:
            return {};
    }
}

JpegHead ReadJpegHead(QIODevice& file) {
    constexpr int kScan = 0xda, kFirstFrame = 0xc0, kLastFrame = 0xcb, kCodes = 0xc4, kSidesAt = 5;
    file.seek(0);
    JpegHead head{file.read(2)};
    for (;;) {
        QByteArray segment = file.read(4);
        if (segment.size() != 4 || segment[0] != '\xff') return {};
        // The length counts its own two bytes, which are already read; a smaller one would ask for
        // a negative number of bytes.
        const int marker = uchar(segment[1]), length = qFromBigEndian<quint16>(segment.constData() + 2);
        if (marker < kFirstFrame || marker == 0xff || length < 2) return {};
        segment += file.read(length - 2);
        // Of the markers from c0 to cb, c4 holds code tables and has no sides. In the others the
        // sides follow marker, length and one byte of precision, height first.
        if (marker <= kLastFrame && marker != kCodes && segment.size() >= kSidesAt + 4) {
            const char* sides = segment.constData() + kSidesAt;
            head.size = QSize(qFromBigEndian<quint16>(sides + 2), qFromBigEndian<quint16>(sides));
            segment.replace(kSidesAt, 4, QByteArrayView("\0\1\0\1", 4));
        }
        head.bytes += segment;
        // The first scan ends the head; an end mark in place of the pixels closes the file. A scan
        // with no frame before it leaves the size invalid and gives an empty head.
        if (marker == kScan)
            return head.size.isValid() ? JpegHead{head.bytes + "\xff\xd9", head.size} : JpegHead();
    }
}

int PngBitsPerPixel(QIODevice& file) {
    constexpr int kDepthAt = 24, kSamplesOfKind[8] = {1, 1, 3, 1, 2, 1, 4, 1};
    const QByteArray depthAndKind = file.seek(kDepthAt) ? file.read(2) : QByteArray();
    if (depthAndKind.size() != 2) return 1;
    // Kind 6 at depth 16 makes 4 * 16 = 64 bits. The mask keeps a damaged kind within the table.
    return std::max(1, uchar(depthAndKind[0]) * kSamplesOfKind[depthAndKind[1] & 7]);
}

// It lies packed in a piece of its own before the pixels; real ones are far below the limit.
QByteArray PngProfile(QIODevice& file) {
    qint64 at = 8;
    for (int i = 0; i < 100 && file.seek(at); ++i) {
        const QByteArray head = file.read(8);
        if (head.size() != 8 || head.endsWith("IDAT")) break;
        const auto length = qFromBigEndian<quint32>(head.constData());
        // A piece is its length, its name, the data and four bytes of checksum, 12 besides the
        // data. Only the variable moves on here; the device still stands at the data, which is
        // read below.
        at += 12 + qint64(length);
        if (!head.endsWith("iCCP") || length > (1 << 20)) continue;
        const QByteArray piece = file.read(length);
        const qsizetype nameEnd = piece.indexOf('\0');
        // The toolkit wants a guess of the size in front.
        if (nameEnd >= 0) return qUncompress(QByteArray("\0\1\0\0", 4) + piece.mid(nameEnd + 2));
    }
    return {};
}

QByteArray DdsInWholeBlocks(QIODevice& file) {
    constexpr int kHeight = 12, kWidth = 16, kPacking = 84;
    file.seek(0);
    QByteArray bytes = file.readAll();
    if (bytes.mid(kPacking, 3) != "DXT") return bytes;
    // Rounds up to a multiple of 4: 5 becomes 8, and 8 stays. Finding "DXT" has already proved
    // that the bytes reach past both sides.
    for (const int side : {kHeight, kWidth})
        qToLittleEndian((qFromLittleEndian<quint32>(bytes.constData() + side) + 3) / 4 * 4,
                        bytes.data() + side);
    return bytes;
}

bool IsWholeTga(QIODevice& file) {
    file.seek(0);
    const QByteArray head = file.read(18);
    const auto byte = [&head](int at) { return int(uchar(head[at])); };
    const auto word = [&byte](int at) { return byte(at) | byte(at + 1) << 8; };
    if (head.size() != 18 || byte(2) < 9) return head.size() == 18;
    const int pixelBytes = (byte(16) + 7) / 8;
    // The remark and the colour table lie before the pixels; a table entry of 15 bits takes 2
    // bytes.
    file.seek(18 + byte(0) + word(5) * ((byte(7) + 7) / 8));
    char packet = 0;
    // The low seven bits are the number of pixels less one; the high bit says that one stored
    // pixel is repeated. With 3 bytes a pixel, 0x83 is 4 pixels in 3 bytes and 0x03 is 4 pixels in
    // 12.
    for (qint64 pixels = qint64(word(12)) * word(14); pixels > 0; pixels -= (packet & 127) + 1) {
        if (!file.getChar(&packet)) return false;
        const int bytes = pixelBytes * (packet & 128 ? 1 : packet + 1);
        if (file.skip(bytes) != bytes) return false;
    }
    return true;
}

bool IsWholePsd(QIODevice& file) {
    file.seek(0);
    const QByteArray head = file.read(26);
    if (head.size() != 26) return false;
    const auto number = [&file](int bytes) {
        const QByteArray read = file.read(bytes);
        qint64 value = 0;
        for (const char byte : read) value = value << 8 | uchar(byte);
        return read.size() == bytes ? value : -1;
    };
    const bool isLarge = head[5] == 2;  // the kind of file with longer numbers
    const int channels = qFromBigEndian<quint16>(head.constData() + 12);
    const qint64 height = qFromBigEndian<quint32>(head.constData() + 14);
    const qint64 width = qFromBigEndian<quint32>(head.constData() + 18);
    const qint64 rowBytes = (width * qFromBigEndian<quint16>(head.constData() + 22) + 7) / 8;

    // Colours, remarks and layers lie before the picture.
    for (const int bytes : {4, 4, isLarge ? 8 : 4}) {
        const qint64 length = number(bytes);
        // The length is held against what is left before seeking, since a file can be sought
        // beyond its end without an error.
        if (length < 0 || length > file.size() - file.pos() || !file.seek(file.pos() + length)) return false;
    }
    const qint64 packing = number(2);
    const qint64 rows = height * channels;
    if (packing == 0) return file.size() - file.pos() >= rows * rowBytes;
    if (packing != 1) return false;

    const int bytes = isLarge ? 4 : 2;
    // The packed lengths of all rows, channel after channel, stand before the first row. Bounding
    // the read by the file's size keeps a false height from claiming huge memory.
    const QByteArray lengths = file.read(std::min(rows * bytes, file.size()));
    if (lengths.size() != rows * bytes) return false;
    for (qint64 y = 0; y < rows; ++y) {
        const char* at = lengths.constData() + y * bytes;
        const qint64 length = isLarge ? qFromBigEndian<quint32>(at) : qFromBigEndian<quint16>(at);
        if (length > file.size() - file.pos()) return false;
        const QByteArray row = file.read(length);
        qint64 unpacked = 0;
        for (qint64 i = 0; i < row.size();) {
            // A count from 0 up is followed by count + 1 plain bytes, a negative one by a single
            // byte to repeat: 2 yields 3 bytes and moves on by 4, -3 yields 4 and moves on by 2.
            // -128 yields nothing.
            const int count = static_cast<signed char>(row[i]);
            if (count != -128) unpacked += std::abs(count) + 1;
            i += count >= 0 ? count + 2 : count == -128 ? 1 : 2;
            if (i > row.size()) return false;
        }
        // A row may unpack to fewer bytes than its width needs, but not to more.
        if (unpacked > rowBytes) return false;
    }
    return true;
}

/*
 * Reads header bytes straight from an open file and draws from them what FreeImage leaves out:
 * kinds of file that it cannot show, a resolution, the way a picture lies, a transparent grey and
 * an alpha. Everything taken from the file goes through BytesAt, which seeks to an absolute place
 * first, so no function relies on where another left the device. The two Find functions walk a
 * chain of lengths to the wanted content. AddPngClearGrey and AddPsdAlpha change a picture that
 * has been decoded already; the other public functions only report.
 */
#include "core/file/format_gaps.h"

#include <FreeImage.h>

#include <QBuffer>
#include <QtEndian>
#include <algorithm>

#include "core/file/tiff_tree.h"
#include "core/picture/picture.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Near the file's end the result is shorter than `count`, and outside the file it is empty, so
// callers compare the content or pad it. The place is checked here because some devices can seek
// behind their end.
QByteArray BytesAt(QIODevice& file, qint64 place, qint64 count) {
    return place >= 0 && place < file.size() && file.seek(place) ? file.read(count) : QByteArray();
}

// High bytes first; 0 behind the file's end.
qint64 NumberAt(QIODevice& file, qint64 place, int bytes) {
    // Unsigned, so four bytes with the top bit set still come out positive in the qint64. A number
    // that is cut by the file's end is made of the bytes that are left: of two wanted bytes with
    // only 0x12 there, it is 0x12.
    quint32 value = 0;
    for (const char byte : BytesAt(file, place, bytes)) value = value << 8 | uchar(byte);
    return value;
}

// Where the content of the first segment that is wanted lies, before the pixels of a JPEG file; 0 for none.
template <class Wanted>
qint64 FindJpegSegment(QIODevice& file, const Wanted& wanted) {
    // The limit ends the walk in a damaged file, whose lengths may lead through thousands of tiny
    // segments.
    constexpr int kMostSegments = 1000, kPixels = 0xda;
    // Behind the two bytes of the start mark.
    qint64 at = 2;
    for (int i = 0; i < kMostSegments && NumberAt(file, at, 1) == 0xff; ++i) {
        const int marker = NumberAt(file, at + 1, 1);
        if (marker == kPixels) break;
        // The marker and the length take two bytes each, so the content starts four bytes on, and
        // its length can be read at the returned place less 2.
        if (wanted(marker, at + 4)) return at + 4;
        // The length counts its own two bytes but not the marker: a segment at 2 with length 16 is
        // followed by one at 20. Even a length of 0 moves on by 2.
        at += 2 + NumberAt(file, at + 2, 2);
    }
    return 0;
}

// The same for a piece of a PNG file.
qint64 FindPngPiece(QIODevice& file, const char* name) {
    constexpr int kMostPieces = 1000;
    qint64 at = 8;
    // The first piece follows the signature of 8 bytes. Length, name and checksum take 4 bytes
    // each around the content, so a piece of 13 bytes at 8 is followed by one at 33.
    for (int i = 0; i < kMostPieces; ++i, at += 12 + NumberAt(file, at, 4)) {
        const QByteArray found = BytesAt(file, at + 4, 4);
        if (found == name) return at + 8;
        // Empty means the file's end. What is looked for has to stand before the pixels, so the
        // walk stops there.
        if (found.isEmpty() || found == "IDAT") break;
    }
    return 0;
}

// Undoes run lengths: a count of 0 to 127 copies the next count + 1 bytes, and -1 to -127 repeats
// the next byte 1 - count times. 02 0a 0b 0c fe 07 becomes 0a 0b 0c 07 07 07. The loop needs a
// byte behind each count, so a lone last byte is left out.
QByteArray UnpackBits(const QByteArray& packed) {
    QByteArray row;
    for (qsizetype i = 0; i + 1 < packed.size();) {
        const int count = static_cast<signed char>(packed[i++]);
        if (count >= 0) {
            row += packed.mid(i, count + 1);
            i += count + 1;
        } else if (count != -128) {
            row.append(1 - count, packed[i++]);
        }
    }
    return row;
}

// Where the pixels of a PSD file begin, and whether the channel behind the colours is transparency rather
// than a stored selection: the file says so by a negative count of layers, or by a block of its own.
std::pair<qint64, bool> PsdPixels(QIODevice& file, bool isLarge) {
    qint64 at = 26;
    // Each of the two blocks is led by a length of four bytes that does not count itself.
    for (int i = 0; i < 2; ++i) at += 4 + NumberAt(file, at, 4);  // colours, remarks
    const int lengthBytes = isLarge ? 8 : 4;
    const qint64 length = NumberAt(file, at + lengthBytes - 4, 4);
    at += lengthBytes;
    // Too short to hold the inner length and the count of layers, so nothing can speak of
    // transparency.
    if (length < lengthBytes + 2) return {at + length, false};
    const bool hasLayers = NumberAt(file, at + lengthBytes - 4, 4) > 0;
    // The count is a signed number of 16 bits, read here without its sign: -1 appears as 0xffff,
    // and all from 0x8000 on are negative. Without layers the block's name is searched for in the
    // first 256 bytes of the section.
    return {at + length, hasLayers ? NumberAt(file, at + lengthBytes, 2) >= 0x8000
                                   : BytesAt(file, at, std::min<qint64>(length, 256)).contains("8BIMMt")};
}

}  // namespace

QString UnreadKind(QIODevice& file, int format) {
    const auto number = [&file](qint64 place, int bytes = 1) { return NumberAt(file, place, bytes); };
    // Turns a test into the answer: the name if it holds, else the empty string that means nothing
    // is wrong.
    const auto named = [](bool is, const QString& name) { return is ? name : QString(); };
    switch (format) {
        case FIF_JPEG: {
            // 0xc3 starts a lossless frame. The frames 0xc1 and 0xc2 may have 8 or 12 bits, which
            // their first content byte tells.
            const auto isRareFrame = [&](int marker, qint64 at) {
                return marker == 0xc3 || ((marker == 0xc1 || marker == 0xc2) && number(at) == 12);
            };
            return named(FindJpegSegment(file, isRareFrame), u"12位或无损的JPEG"_s);
        }
        case FIF_SGI:
            return named(number(3) == 2, u"16位的SGI"_s);
        case FIF_UNKNOWN:  // the library knows a PCX file only by the depths that it reads
        case FIF_PCX: {
            // An unknown file may be anything, so the first three bytes must look like a PCX
            // header before its depth means something.
            if (number(0) != 10 || number(1) > 5 || number(2) > 1) return {};
            const int bits = number(3), planes = number(65);
            if (bits == 8) return named(planes == 4, u"带透明的PCX"_s);
            return named(bits == 2 || bits == 4 || (bits == 1 && (planes == 2 || planes == 3)),
                         u"这种少色的PCX"_s);
        }
        case FIF_LBM: {
            constexpr int kHoldAndModify = 0x800;
            // The size is given because the literal holds zero bytes, at which a plain C string
            // would end. These eight bytes are the chunk's name and its length of 4; the flags
            // follow at once.
            const qsizetype at = BytesAt(file, 0, 2048).indexOf(QByteArray("CAMG\0\0\0\4", 8));
            return named(at >= 0 && number(at + 8, 4) & kHoldAndModify, u"HAM模式的IFF"_s);
        }
        case FIF_WEBP:
            // The flags of the extended header stand at 20, behind 12 bytes of RIFF header and the
            // chunk's name and length; the bit 2 marks an animation.
            return named(BytesAt(file, 12, 4) == "VP8X" && number(20) & 2, u"WebP动画"_s);
        case FIF_DDS: {
            const QByteArray packing = BytesAt(file, 84, 4);
            // The bit 4 says that the four letters at 84 name a compression; without it they mean
            // nothing.
            return named(number(80) & 4 && packing != "DXT1" && packing != "DXT3" && packing != "DXT5",
                         u"DXT1、DXT3、DXT5以外的压缩DDS"_s);
        }
        default:
            return {};
    }
}

QSize ExifDotsPerMeter(QIODevice& file) {
    constexpr int kJfif = 0xe0, kExif = 0xe1, kInch = 2, kCentimeter = 3;
    const auto find = [&file](int kind, const QByteArray& name) {
        return FindJpegSegment(
            file, [&](int marker, qint64 at) { return marker == kind && BytesAt(file, at, 4) == name; });
    };
    // Behind "JFIF", its zero and two bytes of version stands the unit. 0 means that the header
    // gives only a ratio of the sides, and then Exif may speak.
    if (const qint64 own = find(kJfif, "JFIF"); own > 0 && NumberAt(file, own + 7, 1) != 0) return {};
    const qint64 at = find(kExif, "Exif");
    if (at == 0) return {};
    // The segment's length counts itself with 2 bytes and "Exif" with its two zeros with 6; the
    // rest is a small TIFF file, whose places count from its own start. A length below 8 gives
    // empty data.
    QByteArray exif = BytesAt(file, at + 6, std::max<qint64>(0, NumberAt(file, at - 2, 2) - 8));
    QBuffer buffer(&exif);
    buffer.open(QIODevice::ReadOnly);
    const TiffTree::Directory fields = TiffTree(buffer).Directories().value(0);
    const int unit = fields.Number(TiffTree::ResolutionUnit, kInch);
    if (unit != kInch && unit != kCentimeter) return {};
    const auto dots = [&](int tag) {
        const auto [place, bytes] = fields.Place(tag);
        // A resolution is a fraction of two numbers of four bytes; a field of another size counts
        // as missing.
        if (bytes != 8) return 0;
        const auto part = [&](qint64 from) {
            const char* number = exif.constData() + from;
            return double(exif.startsWith("MM") ? qFromBigEndian<quint32>(number)
                                                : qFromLittleEndian<quint32>(number));
        };
        // 300 / 1 per inch gives 11811 per metre. A zero below the line gives infinity or no
        // number at all, and both fail the range test and become 0.
        const double perMeter = part(place) / part(place + 4) * (unit == kInch ? 1 / 0.0254 : 100);
        return perMeter >= 1 && perMeter < 1e9 ? qRound(perMeter) : 0;
    };
    return {dots(TiffTree::XResolution), dots(TiffTree::YResolution)};
}

// All files begin with their top row; the library believes that of those with a certain byte alone.
int PcdOrientation(QIODevice& file) {
    // Indexed by the quarter turns in the low two bits of the byte at 0xe02. The first row is the
    // second one mirrored top to bottom, for pictures that the library has put upside down: one
    // turn gives 8 if the byte is believed, else 7.
    constexpr int kByTurns[2][4] = {{4, 7, 2, 5}, {1, 8, 3, 6}};
    const bool isBelieved = (NumberAt(file, 72, 1) & 63) == 8;
    return kByTurns[isBelieved][NumberAt(file, 0xe02, 1) & 3];
}

void AddPngClearGrey(QIODevice& file, FIBITMAP* bitmap) {
    // The byte at 25 is the colour type, 0 for grey; the one at 24 is the depth.
    if (!FreeImage_GetPalette(bitmap) || NumberAt(file, 25, 1) != 0) return;
    const int bits = NumberAt(file, 24, 1);
    if (const qint64 key = FindPngPiece(file, "tRNS"); key > 0 && bits >= 1 && bits <= 8) {
        // Two bits are widened to eight.
        const int step = (FreeImage_GetColorsUsed(bitmap) - 1) / ((1 << bits) - 1);
        // The key is a number of two bytes in the file's own depth. With 2 bits in a palette of
        // 256 the step is 255 / 3 = 85, so key 2 clears index 170; with 4 bits in a palette of 16
        // the step is 1.
        FreeImage_SetTransparentIndex(bitmap, NumberAt(file, key, 2) * step);
    }
}

void AddPsdAlpha(QIODevice& file, QImage& picture) {
    constexpr int kGrey = 1, kInks = 4, kTwoTones = 8;
    const bool isLarge = NumberAt(file, 4, 2) == 2;
    const int channels = NumberAt(file, 12, 2), bytes = NumberAt(file, 22, 2) / 8,
              mode = NumberAt(file, 24, 2);
    const int colors = mode == kInks ? 4 : mode == kGrey || mode == kTwoTones ? 1 : 0;
    // Needs a channel behind the colours, in 8 or 16 bits; otherwise the picture stays as it is.
    if (picture.isNull() || colors == 0 || channels <= colors || bytes < 1 || bytes > 2) return;
    const auto [start, isTransparent] = PsdPixels(file, isLarge);
    if (!isTransparent) return;

    const Rows rows = WriteRows(picture);
    const qint64 height = rows.Height(), rowBytes = qint64(rows.Width()) * bytes;
    const int lengthBytes = NumberAt(file, start, 2) == 0 ? 0 : isLarge ? 4 : 2;  // of each packed row
    // The pixels follow two bytes that tell the packing and, if packed, a table with the length of
    // every row of every channel.
    qint64 at = start + 2 + channels * height * lengthBytes;
    // The channels lie one behind the other, so the negative rows are those of the colours: they
    // are not read, only their lengths added up. With 4 inks and 100 rows y starts at -400, which
    // is entry 0 of the table, and the alpha starts at entry 400.
    for (qint64 y = -colors * height; y < height; ++y) {
        const qint64 length =
            lengthBytes > 0 ? NumberAt(file, start + 2 + (colors * height + y) * lengthBytes, lengthBytes)
                            : rowBytes;
        if (y >= 0) {
            // A damaged length cannot ask for more than the whole file.
            const QByteArray stored = BytesAt(file, at, std::min(length, file.size()));
            // Rows that are short or missing are filled with 255, so what is lost becomes opaque.
            const QByteArray row =
                (lengthBytes > 0 ? UnpackBits(stored) : stored).leftJustified(rowBytes, '\xff');
            // Samples of 16 bits have their high byte first, so the byte at x * bytes is the alpha
            // in 8 bits at either depth.
            for (int x = 0; x < rows.Width(); ++x)
                rows[y][x] = (rows[y][x] & RGB_MASK) | unsigned(uchar(row[qsizetype(x) * bytes])) << 24;
        }
        at += length;
    }
}

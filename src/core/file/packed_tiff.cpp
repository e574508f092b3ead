/*
 * Writes and reads TIFF files with red, green, blue and alpha in separate planes, cut into strips
 * that zlib packs. Write puts down a header without a pointer, then the strips plane by plane,
 * then the directory, and fills in the pointer last. Read takes only files of this layout and
 * unpacks the strips on several threads; strip i covers the same rows in each plane, so one step
 * of the loop can put together whole pixels. SavePackedTiff and LoadTiff open the file around them
 * and turn their failures into a Status.
 */
#include "core/file/packed_tiff.h"

#include <FreeImage.h>
#include <unistd.h>

#include <QFile>
#include <QtEndian>
#include <algorithm>
#include <atomic>
#include <cerrno>
#include <vector>

#include "core/base/safe_file.h"
#include "core/file/free_image.h"
#include "core/file/tiff_directory.h"
#include "core/file/tiff_tree.h"
#include "core/picture/picture.h"
#include "core/picture/picture_memory.h"

using namespace Qt::Literals::StringLiterals;

// Each colour lies in strips of its own, as differences from pixel to pixel: that packs a photograph a fifth
// smaller and a good deal faster than pixels as they are, and an even alpha costs nothing.

namespace {

using Tag = TiffTree::Tag;
using enum TiffTree::Tag;
constexpr int kZip = 8;
constexpr int kSeparatePlanes = 2;
constexpr int kDifferences = 2;
constexpr int kStripBytes = 1 << 19;
constexpr int kShifts[] = {16, 8, 0, 24};  // red, green, blue, alpha in a pixel

bool Write(QFile& file, const QImage& picture) {
    const int width = picture.width();
    const int height = picture.height();
    // At a width of 6000 a strip has 524288 / 6000 = 87 rows, and a height of 4000 makes 46
    // strips, the last of 85 rows. Wider rows than a strip has bytes still get one row each. The
    // width can't be 0, as SavePackedTiff turns null pictures away.
    const int stripRows = std::clamp(kStripBytes / width, 1, height);
    const int strips = (height + stripRows - 1) / stripRows;
    const ConstRows rows = ReadRows(picture);
    // One entry for each strip of each plane, at plane * strips + i; Read counts in the same way.
    std::vector<quint32> offsets(4 * size_t(strips));
    std::vector<quint32> lengths(offsets.size());
    // Little-endian TIFF. The last four bytes are the place of the directory, not known yet. The
    // length is given because the text holds zeros.
    if (file.write("II*\0\0\0\0\0", 8) != 8) return false;

    QByteArray strip;
    for (int plane = 0; plane < 4; ++plane) {
        const int shift = kShifts[plane];
        for (int i = 0; i < strips; ++i) {
            const int first = i * stripRows;
            const int count = std::min(stripRows, height - first);
            strip.resize(qsizetype(width) * count);
            char* to = strip.data();
            for (int y = first; y < first + count; ++y) {
                const QRgb* const from = rows[y];
                // Starts anew in each row, so the first pixel is stored as it is. Differences
                // wrap: from 250 to 4 is stored as 10, and 250 + 10 is 4 again in eight bits.
                uchar before = 0;
                for (int x = 0; x < width; ++x) {
                    const uchar value = uchar(from[x] >> shift);
                    *to++ = char(value - before);
                    before = value;
                }
            }
            // In front of the packed bytes the toolkit puts their length, four bytes that TIFF has no use
            // for.
            const QByteArray packed = qCompress(strip, 1);
            const qsizetype length = packed.size() - 4;
            // TIFF's offsets have 32 bits. The limit keeps the numbers below from wrapping and
            // leaves 65536 bytes for the directory. A failed qCompress gives an empty array, and
            // thus a length of -4.
            if (length <= 0 || file.pos() + length > 0xffff0000ll) return false;
            offsets[size_t(plane) * strips + i] = quint32(file.pos());
            lengths[size_t(plane) * strips + i] = quint32(length);
            if (file.write(packed.constData() + 4, length) != length) return false;
        }
    }
    // TIFF wants its directory at an even place.
    if (file.pos() % 2 != 0 && file.write("\0", 1) != 1) return false;

    const quint32 place = quint32(file.pos());
    TiffDirectoryWriter directory(place);
    directory.Longs(Width, {quint32(width)});
    directory.Longs(Height, {quint32(height)});
    directory.Shorts(BitsPerSample, {8, 8, 8, 8});
    directory.Shorts(Compression, {kZip});
    directory.Shorts(Photometric, {2});
    directory.Longs(StripOffsets, offsets);
    directory.Shorts(SamplesPerPixel, {4});
    directory.Longs(RowsPerStrip, {quint32(stripRows)});
    directory.Longs(StripByteCounts, lengths);
    // Dots per metre over 100 are dots per centimetre, the unit 3 below: 11811 is 118.11, or 300
    // per inch. Whole dots per metre come back without rounding.
    directory.Ratio(XResolution, quint32(std::max(0, picture.dotsPerMeterX())), 100);
    directory.Ratio(YResolution, quint32(std::max(0, picture.dotsPerMeterY())), 100);
    directory.Shorts(PlanarConfiguration, {kSeparatePlanes});
    directory.Shorts(ResolutionUnit, {3});
    directory.Shorts(Predictor, {kDifferences});
    // Alpha that isn't multiplied into the colours, so those of transparent pixels stay as they
    // are.
    directory.Shorts(ExtraSamples, {2});
    const QByteArray bytes = directory.Bytes();
    QByteArray pointer;
    TiffDirectoryWriter::Append(pointer, place, 4);
    // The pointer goes in only after the directory is written; a file broken off earlier leads to
    // no directory.
    return file.write(bytes) == bytes.size() && file.seek(4) && file.write(pointer) == 4 && file.flush();
}

// The picture of a file that Write made; null for any other and for a damaged one.
QImage Read(QFile& file) {
    const TiffTree tree(file);
    if (tree.Directories().isEmpty()) return {};
    const TiffTree::Directory& directory = tree.Directories().first();
    // Capped, because greater numbers would turn negative in an int.
    const int width = int(std::min<quint32>(directory.Number(Width), INT_MAX));
    const int height = int(std::min<quint32>(directory.Number(Height), INT_MAX));
    const int stripRows = int(std::min<quint32>(directory.Number(RowsPerStrip), INT_MAX));
    if (directory.Numbers(BitsPerSample) != QList<quint32>{8, 8, 8, 8} ||
        directory.Number(Compression) != kZip || directory.Number(Photometric) != 2 ||
        directory.Number(PlanarConfiguration) != kSeparatePlanes ||
        directory.Number(Predictor) != kDifferences || !IsPictureSize(width, height) || stripRows < 1 ||
        stripRows > height)
        return {};
    // The same count as in Write, without a sum that could overflow. The check above has ruled out
    // a division by zero.
    const int strips = (height - 1) / stripRows + 1;
    const QList<quint32> offsets = directory.Numbers(StripOffsets);
    const QList<quint32> lengths = directory.Numbers(StripByteCounts);
    // The threads index both lists without further checks, so their sizes must be right here.
    if (offsets.size() != 4 * qsizetype(strips) || lengths.size() != offsets.size()) return {};
    // Summed in 64 bits. This also keeps a made-up length from asking for more memory than the
    // file has bytes.
    for (qsizetype i = 0; i < offsets.size(); ++i)
        if (qint64(offsets[i]) + lengths[i] > file.size()) return {};

    QImage picture = TakeImage(QSize(width, height), QImage::Format_ARGB32);
    if (picture.isNull()) return {};
    const Rows rows = WriteRows(picture);
    std::atomic<bool> whole{true};
    // Counts strips here, not rows. Each strip fills rows of its own, so the threads never write
    // to the same ones.
    ForEachRow(
        strips,
        [&](int i) {
            const int first = i * stripRows;
            const int count = std::min(stripRows, height - first);
            const size_t length = size_t(width) * count;
            std::vector<uchar> planes(4 * length), packed;
            for (int plane = 0; plane < 4; ++plane) {
                const qsizetype strip = qsizetype(plane) * strips + i;
                // pread takes the place with each call and leaves the handle's position alone, so
                // the threads can share the file. A strip must unpack to exactly `length` bytes;
                // 0, for a failure, never matches.
                packed.resize(lengths[strip]);
                // Each thread reads its own part of the file.
                if (pread(file.handle(), packed.data(), packed.size(), offsets[strip]) !=
                        ssize_t(packed.size()) ||
                    FreeImage_ZLibUncompress(planes.data() + plane * length, length, packed.data(),
                                             packed.size()) != length) {
                    whole = false;
                    return;
                }
            }
            const uchar* red = planes.data();
            const uchar* green = red + length;
            const uchar* blue = green + length;
            const uchar* alpha = blue + length;
            for (int y = first; y < first + count; ++y) {
                // Undoes the differences of Write: sums start at 0 in each row and wrap at 256.
                uchar r = 0, g = 0, b = 0, a = 0;
                QRgb* const to = rows[y];
                for (int x = 0; x < width; ++x) {
                    r += *red++;
                    g += *green++;
                    b += *blue++;
                    a += *alpha++;
                    to[x] = qRgba(r, g, b, a);
                }
            }
        },
        1);
    // Other strips may have been filled meanwhile; a picture with even one bad strip is thrown
    // away.
    if (!whole) return {};
    const auto resolution = [&](Tag tag) {
        // A ratio is two numbers of four bytes. Only the upper one is read: Write always puts 100
        // below it, so it is the dots per metre. Anything of another length counts as 0.
        const auto [place, length] = directory.Place(tag);
        uchar bytes[4];
        return length == 8 && pread(file.handle(), bytes, 4, place) == 4
                   ? int(qFromLittleEndian<quint32>(bytes))
                   : 0;
    };
    picture.setDotsPerMeterX(resolution(XResolution));
    picture.setDotsPerMeterY(resolution(YResolution));
    return picture;
}

}  // namespace

Status SavePackedTiff(const QImage& picture, const QString& path) {
    if (picture.isNull()) return Status::Failed(u"没有可以保存的图像"_s);
    QFile file(path);
    // Cleared so that an old error can't pass for the reason of this failure. Without a buffer, a
    // failed write shows at the call that made it.
    errno = 0;
    if (file.open(QIODevice::WriteOnly | QIODevice::Truncate | QIODevice::Unbuffered) && Write(file, picture))
        return {};
    // Taken before the file is removed, which may change errno.
    const Status failure = WriteFailure(errno, path);
    // A file that couldn't be opened is left alone.
    if (file.isOpen()) file.remove();
    return failure;
}

Result<QImage> LoadTiff(const QString& path) {
    // Comes before Read, whose threads unpack with FreeImage's zlib.
    UseFreeImage();
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) return Status::Failed(u"无法打开文件：%1"_s.arg(path));
    if (const QImage picture = Read(file); !picture.isNull()) return picture;
    return Status::Failed(u"无法读取图像：%1"_s.arg(path));
}

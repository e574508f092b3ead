#include "core/file/fax_file.h"

#include <utility>

#include "core/file/tiff_directory.h"

namespace {

constexpr int kFaxWidth = 1728;
constexpr int kFaxPacking = 3;
constexpr int kDotsAcross = 204, kDotsDown = 196;  // an inch
constexpr int kZerosOfMark = 11;                   // these and a one stand before each line, and nowhere else

int CountLines(const QByteArray& fax, bool highBitFirst) {
    int lines = 0, zeros = 0;
    bool isBehindMark = false;
    for (const char byte : fax) {
        for (int i = 0; i < 8; ++i) {
            if (!(byte >> (highBitFirst ? 7 - i : i) & 1)) {
                ++zeros;
                continue;
            }
            const bool isMark = std::exchange(zeros, 0) >= kZerosOfMark;
            if (std::exchange(isBehindMark, isMark) && !isMark) ++lines;
        }
    }
    return lines;
}

}  // namespace

QByteArray FaxAsTiff(const QByteArray& fax) {
    using enum TiffTree::Tag;
    if (fax.size() < 2 || fax[0] != 0) return {};
    // The first mark ends in the second byte: in its middle, or at its end when marks are filled up.
    const bool highBitFirst = uchar(fax[1]) >> 4 == 1 || fax[1] == 1;
    const quint32 lines = CountLines(fax, highBitFirst);
    const quint32 length = quint32(fax.size()), place = 8 + length + length % 2;
    TiffDirectoryWriter directory(place);
    directory.Longs(Width, {kFaxWidth});
    directory.Longs(Height, {lines});
    directory.Shorts(Compression, {kFaxPacking});
    directory.Shorts(Photometric, {0});
    directory.Shorts(FillOrder, {highBitFirst ? 1u : 2u});
    directory.Longs(StripOffsets, {8});
    directory.Longs(StripByteCounts, {length});
    directory.Ratio(XResolution, kDotsAcross, 1);
    directory.Ratio(YResolution, kDotsDown, 1);
    QByteArray file("II*\0", 4);
    TiffDirectoryWriter::Append(file, place, 4);
    return (file + fax).leftJustified(place, '\0') + directory.Bytes();
}

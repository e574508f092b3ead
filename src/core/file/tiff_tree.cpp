/*
 * Walks the directories of a TIFF-like file and keeps, for each, the places of its fields and the
 * values of those that hold whole numbers. The constructor settles the byte order from the header
 * before any number is decoded, then hands the first offset to ReadDirectory, which follows the
 * chain in a loop and recurses into directories that fields point to. The list of seen offsets is
 * shared by all levels, so circular links end and the total stays bounded.
 */
#include "core/file/tiff_tree.h"

namespace {

constexpr int kMostDirectories = 64;
constexpr int kMostNumbers = 1 << 20;

// Bytes of one value by the field's type, 0 for types that don't exist.
int SizeOf(quint32 type) {
    constexpr int sizes[] = {0, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8, 4};
    return type < std::size(sizes) ? sizes[type] : 0;
}

bool IsWholeNumber(quint32 type) {
    return type == 1 || type == 3 || type == 4 || type == 13;
}

}  // namespace

TiffTree::TiffTree(QIODevice& file) : m_file(file) {
    const QByteArray head = Bytes(0, 8);
    if (head.size() != 8 || !(head.startsWith("II") || head.startsWith("MM"))) return;
    m_bigEndian = head.startsWith("MM");
    // 42 is the number of TIFF itself; the others are what cameras write in its place.
    const quint32 kind = Value(head, 2, 2);
    if (kind != 42 && kind != 0x55 && kind != 0x4f52 && kind != 0x5352) return;
    ReadDirectory(Value(head, 4, 4), 0);
}

QByteArray TiffTree::Bytes(qint64 offset, qint64 length) {
    if (offset < 0 || length < 0 || offset > m_file.size() - length || !m_file.seek(offset)) return {};
    return m_file.read(length);
}

// In a big-endian file the last byte is the lowest: the bytes 01 02 give 2 | 1 << 8 = 258.
quint32 TiffTree::Value(const QByteArray& bytes, qsizetype at, int size) const {
    quint32 value = 0;
    for (int i = 0; i < size; ++i)
        value |= quint32(uchar(bytes[at + (m_bigEndian ? size - 1 - i : i)])) << (8 * i);
    return value;
}

void TiffTree::ReadDirectory(qint64 offset, int depth) {
    while (offset != 0 && m_seen.size() < kMostDirectories && !m_seen.contains(offset)) {
        m_seen << offset;
        const QByteArray length = Bytes(offset, 2);
        if (length.size() != 2) return;
        const int count = Value(length, 0, 2);
        const QByteArray fields = Bytes(offset + 2, 12 * count);
        if (fields.size() != 12 * count) return;

        Directory directory;
        QList<quint32> below;
        for (int i = 0; i < count; ++i) {
            const int tag = Value(fields, 12 * i, 2);
            const quint32 type = Value(fields, 12 * i + 2, 2);
            const qint64 number = Value(fields, 12 * i + 4, 4);
            const int size = SizeOf(type);
            if (size == 0 || number == 0) continue;
            const qint64 bytes = number * size;
            // Up to 4 bytes lie in the entry itself, 8 bytes in; for longer values that spot holds
            // their offset. Two shorts in the first entry of a directory at 8 lie at 8 + 2 + 8 =
            // 18.
            const qint64 place = bytes <= 4 ? offset + 2 + 12 * i + 8 : Value(fields, 12 * i + 8, 4);
            if (place > m_file.size() - bytes) continue;
            directory.places[tag] = {place, bytes};
            // The place stays recorded even when the numbers are not read.
            if (!IsWholeNumber(type) || number > kMostNumbers) continue;
            const QByteArray data = Bytes(place, bytes);
            if (data.size() != bytes) continue;
            QList<quint32>& numbers = directory.numbers[tag];
            for (int k = 0; k < number; ++k) numbers << Value(data, qsizetype(k) * size, size);
            if (tag == SubDirectories || tag == ExifDirectory) below << numbers;
        }
        m_directories << directory;
        if (depth < 4)
            for (const quint32 next : below) ReadDirectory(next, depth + 1);
        const QByteArray next = Bytes(offset + 2 + 12 * count, 4);
        offset = next.size() == 4 ? Value(next, 0, 4) : 0;
    }
}

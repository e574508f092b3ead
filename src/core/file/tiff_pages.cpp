#include "core/file/tiff_pages.h"

#include <tiffio.h>

#include <QDataStream>
#include <QList>

namespace {

// Reads numbers of the sizes that the file's kind prescribes: places take eight bytes in a large one.
class Numbers {
  public:
    explicit Numbers(QIODevice& file) : m_stream(&file) {
        m_stream.setByteOrder(file.peek(1) == "I" ? QDataStream::LittleEndian : QDataStream::BigEndian);
        Next<quint16>();
        m_isLarge = Next<quint16>() == TIFF_VERSION_BIG;
        if (m_isLarge) Next<quint32>();
    }

    bool AreLeft() const { return m_stream.status() == QDataStream::Ok; }
    quint64 Place() { return m_isLarge ? Next<quint64>() : Next<quint32>(); }
    quint64 FieldCount() { return m_isLarge ? Next<quint64>() : Next<quint16>(); }
    quint16 Short() { return Next<quint16>(); }

    // The number that a field holds in place of its values' place, where it begins.
    quint64 Value(int type) {
        const int size = m_isLarge ? 8 : 4;
        if (type != TIFF_SHORT && type != TIFF_LONG) return Place();
        const quint64 value = type == TIFF_SHORT ? Next<quint16>() : Next<quint32>();
        m_stream.skipRawData(size - (type == TIFF_SHORT ? 2 : 4));
        return value;
    }

  private:
    template <class Number>
    Number Next() {
        Number number = 0;
        m_stream >> number;
        return number;
    }

    QDataStream m_stream;
    bool m_isLarge = false;
};

}  // namespace

bool HasMorePages(QIODevice& file) {
    constexpr int kMostDirectories = 64, kMostFields = 0xffff;
    constexpr quint64 kReduction = 4;  // some cameras don't mark their small copies
    if (!file.seek(0)) return false;
    Numbers numbers(file);
    quint64 firstWidth = 0;
    QList<quint64> seen{0};
    for (quint64 place = numbers.Place(); seen.size() <= kMostDirectories; place = numbers.Place()) {
        if (seen.contains(place) || !file.seek(qint64(place))) return false;
        quint64 kind = 0, width = 0;
        const quint64 count = numbers.FieldCount();
        if (count > kMostFields) return false;
        for (quint64 i = 0; i < count; ++i) {
            const int tag = numbers.Short(), type = numbers.Short();
            numbers.Place();  // how many values
            const quint64 value = numbers.Value(type);
            if (tag == TIFFTAG_SUBFILETYPE) kind = value;
            if (tag == TIFFTAG_IMAGEWIDTH) width = value;
        }
        if (!numbers.AreLeft()) return false;
        if (seen.size() == 1)
            firstWidth = width;
        else if (!(kind & (FILETYPE_REDUCEDIMAGE | FILETYPE_MASK)) && width > firstWidth / kReduction)
            return true;
        seen << place;
    }
    return false;
}

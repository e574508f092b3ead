/*
 * Packs a gradient into a fixed head followed by one record per stop, and reads it back. Saving
 * and loading wrap this with whole-file access. Writer and Reader only move forward and store no
 * field names, so both directions must handle the fields in exactly the same order and widths.
 */
#include "core/base/gradient_file.h"

#include <QtEndian>

#include "core/base/safe_file.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Three fixed stops of 8 bytes (four of colour, four of method) and four 32-bit numbers: 24 + 16.
constexpr int kHead = 40;  // bytes before the first stop
constexpr int kPeg = 12;   // bytes of a stop
constexpr int kMostPegs = 1000;

class Writer {
  public:
    explicit Writer(qsizetype size) { m_bytes.reserve(size); }
    void Byte(int value) { m_bytes.append(static_cast<char>(value)); }
    template <class Number>
    void Add(Number value) {
        // Goes through a buffer in little-endian order, so the bytes are the same on every host.
        // Callers name the type to fix the width; the background flag thus takes four bytes.
        char raw[sizeof(Number)];
        qToLittleEndian(value, raw);
        m_bytes.append(raw, sizeof raw);
    }
    QByteArray m_bytes;
};

// Doesn't know where the bytes end: the length has to be checked before the first read.
class Reader {
  public:
    explicit Reader(const QByteArray& bytes) : m_next(bytes.constData()) {}
    // Without the cast, bytes from 128 up would come out negative where char is signed.
    int Byte() { return static_cast<uchar>(*m_next++); }
    template <class Number>
    Number Take() {
        const auto value = qFromLittleEndian<Number>(m_next);
        m_next += sizeof(Number);
        return value;
    }

  private:
    const char* m_next;
};

}  // namespace

// The start, end and background stops are stored red, green, blue, alpha, the others red, blue, green, alpha.
QByteArray SerializeGradient(const CGradient& gradient) {
    const int count = gradient.GetPegCount();
    Writer writer(kHead + kPeg * count);
    for (int index : {CGradient::kBackgroundPeg, CGradient::kStartPeg, CGradient::kEndPeg}) {
        const CPeg peg = gradient.GetPeg(index);
        for (int value : {qRed(peg.color), qGreen(peg.color), qBlue(peg.color), qAlpha(peg.color)})
            writer.Byte(value);
        writer.Add<qint32>(peg.method);
    }
    writer.Add<qint32>(gradient.GetUseBackground());
    writer.Add<qint32>(gradient.GetQuantization());
    writer.Add<qint32>(gradient.GetMethod());
    // Must stay the last number of the head, since reading looks for it at kHead - 4.
    writer.Add<qint32>(count);
    for (int i = 0; i < count; ++i) {
        const CPeg peg = gradient.GetPeg(i);
        for (int value : {qRed(peg.color), qBlue(peg.color), qGreen(peg.color), qAlpha(peg.color)})
            writer.Byte(value);
        writer.Add<float>(peg.position);
        writer.Add<qint32>(peg.method);
    }
    return writer.m_bytes;
}

Result<CGradient> DeserializeGradient(const QByteArray& bytes) {
    const auto bad = [] { return Status::Failed(u"颜色方案文件已损坏或格式不正确。"_s); };
    if (bytes.size() < kHead) return bad();
    const auto count = qFromLittleEndian<qint32>(bytes.constData() + kHead - 4);
    // The count is bounded before it is multiplied, so the product stays small. Two stops need
    // exactly 64 bytes; a longer or shorter file is refused.
    if (count < 0 || count > kMostPegs || bytes.size() != kHead + kPeg * count) return bad();

    Reader reader(bytes);
    CGradient gradient;
    for (int index : {CGradient::kBackgroundPeg, CGradient::kStartPeg, CGradient::kEndPeg}) {
        // Initializers in one declaration run from left to right. As arguments of a call the reads
        // would have no fixed order.
        const int r = reader.Byte(), g = reader.Byte(), b = reader.Byte(), a = reader.Byte();
        // The position given here is ignored, because SetPeg leaves these three stops in place.
        gradient.SetPeg(index, qRgba(r, g, b, a), 0, reader.Take<qint32>());
    }
    gradient.SetUseBackground(reader.Take<qint32>() != 0);
    gradient.SetQuantization(reader.Take<qint32>());
    gradient.SetMethod(reader.Take<qint32>());
    reader.Take<qint32>();  // the count
    for (int i = 0; i < count; ++i) {
        const int r = reader.Byte(), b = reader.Byte(), g = reader.Byte(), a = reader.Byte();
        // Read in a statement of its own, so that it surely comes before the method in the next
        // call.
        const auto position = reader.Take<float>();
        gradient.AddPeg(qRgba(r, g, b, a), position, reader.Take<qint32>());
    }
    return gradient;
}

Status SaveGradient(const QString& path, const CGradient& gradient) {
    // Refused here because DeserializeGradient would reject such a file later.
    if (gradient.GetPegCount() > kMostPegs)
        return Status::Failed(u"色标过多，最多可以保存 %1 个。"_s.arg(kMostPegs));
    return WriteSafely(path, SerializeGradient(gradient));
}

Result<CGradient> LoadGradient(const QString& path) {
    const Result<QByteArray> bytes = ReadWhole(path, kHead + kPeg * kMostPegs);
    if (!bytes) return bytes.GetStatus();
    return DeserializeGradient(*bytes);
}

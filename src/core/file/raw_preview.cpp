#include "core/file/raw_preview.h"

#include <QSize>

#include "core/file/tiff_tree.h"

using namespace Qt::Literals::StringLiterals;

namespace {

using enum TiffTree::Tag;

constexpr qint64 kMostBytes = qint64(1) << 30;

int BigEndian(const QByteArray& bytes, qsizetype at) {
    return uchar(bytes[at]) << 8 | uchar(bytes[at + 1]);
}

// Walks over the markers of what may be a JPEG up to its frame. Null for anything else, and for the lossless
// frames that cameras keep their sensor's data in. `steps` are those left for all walks together.
QSize JpegSize(QIODevice& file, qint64 offset, int& steps) {
    if (!file.seek(offset) || file.read(2) != "\xff\xd8") return {};
    for (int i = 0; i < 100 && steps > 0; ++i, --steps) {
        const QByteArray head = file.read(4);
        if (head.size() != 4 || uchar(head[0]) != 0xff) return {};
        const int marker = uchar(head[1]);
        const int length = BigEndian(head, 2);
        if (marker >= 0xc0 && marker <= 0xc2) {
            const QByteArray frame = file.read(6);
            if (frame.size() != 6 || frame[0] != 8 || (frame[5] != 1 && frame[5] != 3)) return {};
            return QSize(BigEndian(frame, 3), BigEndian(frame, 1));
        }
        const bool isFrame = marker >= 0xc3 && marker <= 0xcf && marker != 0xc4 && marker != 0xcc;
        if (isFrame || marker < 0xc4 || marker == 0xda || length < 2 || !file.seek(file.pos() + length - 2))
            return {};
    }
    return {};
}

// A photograph has no transparency: a fourth channel is a second green, or fills up.
QByteArray WithoutFourthChannel(const QByteArray& pixels) {
    QByteArray colors;
    colors.reserve(pixels.size() / 4 * 3);
    for (qsizetype at = 0; at < pixels.size(); at += 4) colors.append(pixels.constData() + at, 3);
    return colors;
}

class Search {
  public:
    explicit Search(QIODevice& file) : m_file(file) {}

    void TryJpeg(qint64 offset, qint64 length) {
        if (offset <= 0 || length <= 0 || offset >= m_file.size()) return;
        const QSize size = JpegSize(m_file, offset, m_steps);
        Take(size, offset, std::min(length, m_file.size() - offset), {});
    }

    // Eight-bit pixels without packing, of one, three or four channels, in one piece.
    void TryBitmap(const TiffTree::Directory& directory) {
        const int channels = int(directory.Number(SamplesPerPixel, 1));
        const QList<quint32> bits = directory.Numbers(BitsPerSample);
        const QSize size(int(directory.Number(Width) & 0xffff), int(directory.Number(Height) & 0xffff));
        const qint64 length = qint64(size.width()) * size.height() * channels;
        const QList<quint32> offsets = directory.Numbers(StripOffsets);
        const QList<quint32> lengths = directory.Numbers(StripByteCounts);
        if (directory.Number(Compression) != 1 || directory.Number(Photometric) != (channels == 1 ? 1 : 2) ||
            (channels != 1 && channels != 3 && channels != 4) || bits.isEmpty() ||
            bits.count(8) != bits.size() || length == 0 || offsets.isEmpty() ||
            offsets.size() != lengths.size())
            return;
        qint64 end = offsets.first();
        for (qsizetype i = 0; i < offsets.size(); end += lengths[i++])
            if (offsets[i] != end) return;
        if (end - offsets.first() < length || end > m_file.size()) return;
        Take(size, offsets.first(), length,
             (channels == 1 ? "P5\n" : "P6\n") + QByteArray::number(size.width()) + ' ' +
                 QByteArray::number(size.height()) + "\n255\n",
             channels == 4);
    }

    // For files that are no tree, and for previews that a maker hides in notes of its own.
    void TryEverywhere() {
        constexpr qint64 piece = 1 << 20;
        for (qint64 start = 0; start < m_file.size() && m_steps > 0; start += piece) {
            if (!m_file.seek(start)) return;
            // Two bytes more, for a mark that lies across the border.
            const QByteArray bytes = m_file.read(piece + 2);
            for (qsizetype at = -1; (at = bytes.indexOf("\xff\xd8\xff", at + 1)) >= 0;)
                TryJpeg(start + at, m_file.size());
        }
    }

    bool Found() const { return !m_size.isEmpty(); }
    QSize Size() const { return m_size; }

    QByteArray Read() {
        if (!m_file.seek(m_offset)) return {};
        const QByteArray bytes = m_file.read(m_length);
        if (bytes.size() != m_length) return {};
        return m_head + (m_hasFourth ? WithoutFourthChannel(bytes) : bytes);
    }

  private:
    void Take(const QSize& size, qint64 offset, qint64 length, const QByteArray& head,
              bool hasFourth = false) {
        if (size.isEmpty() || length > kMostBytes) return;
        if (qint64(size.width()) * size.height() <= qint64(m_size.width()) * m_size.height()) return;
        m_size = size;
        m_offset = offset;
        m_length = length;
        m_head = head;
        m_hasFourth = hasFourth;
    }

    QIODevice& m_file;
    int m_steps = 50000;  // real files need some hundred; made ones could keep us busy for hours
    QSize m_size{0, 0};
    qint64 m_offset = 0;
    qint64 m_length = 0;
    QByteArray m_head;
    bool m_hasFourth = false;
};

}  // namespace

Result<RawPreview> DecodeRawFile(QIODevice& file) {
    RawPreview preview;
    Search search(file);
    const TiffTree tree(file);
    for (const TiffTree::Directory& directory : tree.Directories()) {
        search.TryJpeg(directory.Number(JpegOffset), directory.Number(JpegLength));
        if (directory.Numbers(StripOffsets).size() == 1)
            search.TryJpeg(directory.Number(StripOffsets), directory.Number(StripByteCounts));
        const auto [place, length] = directory.Place(JpegFromRaw);
        search.TryJpeg(place, length);
        search.TryBitmap(directory);
    }
    // What the directories show is at times only a thumbnail.
    if (search.Size().width() < 1000 && search.Size().height() < 1000) search.TryEverywhere();
    if (!search.Found()) return Status::Failed(u"相机文件中没有内嵌的预览图像"_s);
    preview.file = search.Read();
    if (preview.file.isEmpty()) return Status::Failed(u"相机文件已损坏"_s);
    if (!tree.Directories().isEmpty()) {
        const quint32 orientation = tree.Directories().first().Number(Orientation, 1);
        if (orientation >= 1 && orientation <= 8) preview.orientation = int(orientation);
    }
    return preview;
}

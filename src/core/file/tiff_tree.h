#pragma once

#include <QIODevice>
#include <QList>
#include <QMap>

// The directories of a TIFF file, and of the camera files that are built like one. Nothing in the file is
// believed: offsets, counts and types are checked against the file before they are used.
class TiffTree {
  public:
    enum Tag {
        JpegFromRaw = 46,
        Width = 256,
        Height = 257,
        BitsPerSample = 258,
        Compression = 259,
        Photometric = 262,
        FillOrder = 266,
        StripOffsets = 273,
        Orientation = 274,
        SamplesPerPixel = 277,
        RowsPerStrip = 278,
        StripByteCounts = 279,
        XResolution = 282,
        YResolution = 283,
        PlanarConfiguration = 284,
        ResolutionUnit = 296,
        Predictor = 317,
        SubDirectories = 330,
        ExtraSamples = 338,
        JpegOffset = 513,
        JpegLength = 514,
        ExifDirectory = 34665
    };

    struct Directory {
        // The numbers of a field; empty when it is missing or holds none.
        QList<quint32> Numbers(int tag) const { return numbers.value(tag); }
        quint32 Number(int tag, quint32 otherwise = 0) const {
            const auto found = numbers.find(tag);
            return found == numbers.end() || found->isEmpty() ? otherwise : found->first();
        }
        // Where the bytes of a field lie in the file; {0, 0} when it is missing.
        QPair<qint64, qint64> Place(int tag) const { return places.value(tag); }

        QMap<int, QList<quint32>> numbers;
        QMap<int, QPair<qint64, qint64>> places;
    };

    // Reads all directories, those that others point to included. Empty for a file that is no such tree.
    explicit TiffTree(QIODevice& file);

    const QList<Directory>& Directories() const { return m_directories; }

  private:
    QByteArray Bytes(qint64 offset, qint64 length);
    quint32 Value(const QByteArray& bytes, qsizetype at, int size) const;
    void ReadDirectory(qint64 offset, int depth);

    QIODevice& m_file;
    bool m_bigEndian = false;
    QList<qint64> m_seen;
    QList<Directory> m_directories;
};

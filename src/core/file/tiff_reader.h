#pragma once

#include <QIODevice>

#include "core/file/load_picture.h"

struct tiff;

// Reads the first picture of a TIFF file with the TIFF library itself: the image library gets missing fields,
// tiles of inks, orientation and associated alpha wrong.
class TiffReader {
  public:
    explicit TiffReader(QIODevice& file);
    ~TiffReader();
    Q_DISABLE_COPY_MOVE(TiffReader)

    bool IsOpen() const { return m_tiff != nullptr; }
    bool HasKnownPacking() const;
    // False for what is left to the image library: light that may need tone mapping, and measurements in one
    // channel, whose range it spreads from black to white.
    bool CanRead() const;

    LoadedPicture Facts() const;  // without pixels, and the size as it is stored
    int Orientation() const;      // 1 … 8
    bool HasAssociatedAlpha() const;
    qint64 MostPixels() const;  // that the bytes of its strips or tiles can unpack to

    // Fills a picture of the file's size with the rows in the order in which they are stored; false for a
    // damaged file. Inks become their colours by the plain formula, or stay C, M, Y, K in the places of B, G,
    // R, A, with paper where they are transparent.
    bool Read(QImage& picture, bool keepsInks);

  private:
    QIODevice& m_file;
    tiff* m_tiff = nullptr;
};

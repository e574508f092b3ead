#pragma once

#include <QIODevice>
#include <QImage>

// Reads Sun raster files. The image library refuses a palette of all 256 colours, shears 32 bits of an odd
// width, and takes black for white.
class SunRaster {
  public:
    explicit SunRaster(QIODevice& file);

    QSize Size() const { return m_size; }  // empty for a damaged header
    int BitsPerPixel() const { return m_bits; }

    // Fills a picture of the file's size; false for a damaged file.
    bool Read(QImage& picture);

  private:
    QIODevice& m_file;
    QSize m_size;
    int m_bits = 0;
    int m_kind = 0;
    QByteArray m_palette;  // all reds, all greens, all blues
};

#pragma once

#include <QIODevice>

#include "core/file/load_picture.h"

struct tagPKImageDecode;
struct WMPStream;

// Reads JPEG-XR with jxrlib; the image library is built without that format.
class JxrReader {
  public:
    static bool Knows(QIODevice& file);  // by its first bytes

    explicit JxrReader(QIODevice& file);
    ~JxrReader();
    Q_DISABLE_COPY_MOVE(JxrReader)

    bool IsOpen() const { return m_isOpen; }
    bool CanRead() const;  // grey, RGB and inks; not channels without a meaning, nor video's

    LoadedPicture Facts() const;                       // without pixels, and the size as it is stored
    int Orientation() const { return m_orientation; }  // as Exif counts, 1 … 8

    // Fills or replaces a picture of the file's size; false for a damaged file, a null picture without
    // memory. Inks are treated as TiffReader does.
    bool Read(QImage& picture, bool keepsInks);

  private:
    QByteArray m_bytes;
    WMPStream* m_stream = nullptr;
    tagPKImageDecode* m_decoder = nullptr;
    bool m_isOpen = false;
    int m_orientation = 1;
};

#pragma once

#include <QIODevice>
#include <memory>

#include "core/file/load_picture.h"

struct opj_image;

// Reads JPEG 2000, bare or in its boxes, with OpenJPEG itself: the image library takes every depth for 8 or
// 16 bits, drops the alpha of grey, and the colour when it is stored at half the size.
class Jpeg2000Reader {
  public:
    explicit Jpeg2000Reader(QIODevice& file);
    ~Jpeg2000Reader();
    Q_DISABLE_COPY_MOVE(Jpeg2000Reader)

    bool IsOpen() const { return m_image != nullptr; }
    LoadedPicture Facts() const;  // without pixels; the profile is known once they are read

    // Fills a picture of the file's size; false for a damaged file.
    bool Read(QImage& picture);

  private:
    std::unique_ptr<void*, void (*)(void**)> m_stream, m_codec;
    opj_image* m_image = nullptr;
};

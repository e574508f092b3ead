#pragma once

#include <QIODevice>

#include "core/file/load_picture.h"
#include "core/picture/picture_memory.h"

// The decoders. A damaged file can crash or freeze them, so only the helper of decoder_process.h calls them.

struct DecodeRequest {
    enum How { Whole, Reduced, InfoOnly };

    QString extension;  // lower case; tells raw files, and formats that their content does not
    How how = Whole;
    QSize within;  // for Reduced
};

// Whom the decoders work for.
class DecodeHost {
  public:
    virtual ~DecodeHost() = default;

    // Hears how many pixels a file claims to hold, before any of them is decoded.
    virtual void Expect(qint64 /*pixels*/) {}
    // A picture with its pixels not yet set, which will most likely be the result. Null without memory.
    virtual QImage ResultPicture(const QSize& size) { return TakeImage(size, QImage::Format_ARGB32); }
};

// The reasons don't name the file.
Result<LoadedPicture> DecodePicture(QIODevice& file, const DecodeRequest& request, DecodeHost& host);

inline Status DamagedFile() {
    return Status::Failed(QStringLiteral("文件已损坏，或不是可以识别的图像"));
}
inline Status NoMemoryToOpen() {
    return Status::Failed(QStringLiteral("内存不足，无法打开图像"));
}

#pragma once

#include <QIODevice>
#include <functional>

#include "core/file/load_picture.h"

// The decoders. A damaged file can crash or freeze them, so only the helper of decoder_process.h calls them.

struct DecodeRequest {
    enum How { Whole, Reduced, InfoOnly };

    QString extension;  // lower case; tells raw files, and formats that their content does not
    How how = Whole;
    QSize within;  // for Reduced
};

// Hears how many pixels a file claims to hold, before any of them is decoded.
using PixelsAhead = std::function<void(qint64 pixels)>;

// The reasons don't name the file.
Result<LoadedPicture> DecodePicture(QIODevice& file, const DecodeRequest& request,
                                    const PixelsAhead& ahead = {});

inline Status DamagedFile() {
    return Status::Failed(QStringLiteral("文件已损坏，或不是可以识别的图像"));
}
inline Status NoMemoryToOpen() {
    return Status::Failed(QStringLiteral("内存不足，无法打开图像"));
}

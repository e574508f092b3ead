#pragma once

#include <QIODevice>
#include <functional>

#include "core/color/profile_details.h"
#include "core/file/load_picture.h"
#include "core/picture/picture_memory.h"

// The decoders. A damaged file can crash or freeze them, so only the helper of decoder_process.h calls them.

struct DecodeRequest {
    enum How { Whole, Reduced };

    QString extension;  // lower case; tells raw files, and formats that their content does not
    How how = Whole;
    QSize within;  // for Reduced
};

// What a file claims to hold, before any of it is decoded.
struct Announcement {
    QSize size;            // as it is stored; empty while that can't be told
    qint64 pixels = 0;     // as many of them as its bytes can hold: time and memory are allowed for these
    bool isLight = false;  // they have been read as amounts of light, and may need slow tone mapping
};

// Gives the place for the next row of a picture, from the top; the row before it is finished by that.
using NextRow = std::function<QRgb*()>;

// Whom the decoders work for.
class DecodeHost {
  public:
    virtual ~DecodeHost() = default;

    // The picture that comes must have the size that was announced last.
    virtual void Expect(const Announcement&) {}
    // Asked before anything else looks into an embedded profile.
    virtual bool IsProfileUsable(const QByteArray& profile) { return IsSoundProfile(profile); }
    // A host may take the rows of the result as they are decoded; the result's own picture stays null then.
    virtual NextRow TakeRows(const QSize& /*size*/, const QSize& /*dotsPerMeter*/) { return {}; }
};

// The reasons don't name the file.
Result<LoadedPicture> DecodePicture(QIODevice& file, const DecodeRequest& request, DecodeHost& host);

inline Status DamagedFile() {
    return Status::Failed(QStringLiteral("文件已损坏，或不是可以识别的图像"));
}
inline Status NotReadHere(const QString& kind) {
    return Status::Failed(QStringLiteral("不支持%1文件，请先用其他软件转换格式").arg(kind));
}
inline Status NoMemoryToOpen() {
    return Status::Failed(QStringLiteral("内存不足，无法打开图像"));
}

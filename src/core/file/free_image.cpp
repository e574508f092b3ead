#include "core/file/free_image.h"

#include <FreeImage.h>
#include <dlfcn.h>

#include <QFile>
#include <algorithm>
#include <cstdarg>
#include <cstring>

#include "core/picture/paint.h"
#include "core/picture/picture.h"
#include "core/picture/picture_memory.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The library reports through one function for the whole program; each thread keeps its own last words.
thread_local QString lastMessage;

void KeepMessage(FREE_IMAGE_FORMAT, const char* text) {
    lastMessage = QString::fromUtf8(text).trimmed();
}

// The library's view of an open device. It overlooks most failed writes and the early end of many files, so
// both are remembered here.
struct Stream {
    QIODevice* device;
    bool failed = false;
    qint64 missing = 0;
    // Some of its readers don't look whether they got anything, and search for an end for ever. To them,
    // zeros lie behind the end, but not without limit.
    bool isNaive = false;
    qint64 behind = 0;
};

unsigned ReadItems(void* buffer, unsigned size, unsigned count, fi_handle handle) {
    auto* stream = static_cast<Stream*>(handle);
    if (size == 0 || count == 0) return 0;
    const qint64 length = qint64(size) * count;
    const qint64 got = std::max<qint64>(0, stream->device->read(static_cast<char*>(buffer), length));
    if (got < size) stream->missing += length - got;
    if (got < length && stream->isNaive) {
        stream->behind += length - got;
        // This ends the reader as it would end itself.
        if (stream->behind > (1 << 20)) throw "The file is too short";
        std::memset(static_cast<char*>(buffer) + got, 0, length - got);
    }
    return static_cast<unsigned>(got / size);
}

unsigned WriteItems(void* buffer, unsigned size, unsigned count, fi_handle handle) {
    auto* stream = static_cast<Stream*>(handle);
    const qint64 length = qint64(size) * count;
    if (stream->device->write(static_cast<const char*>(buffer), length) != length) {
        stream->failed = true;
        return 0;
    }
    return count;
}

int SeekTo(fi_handle handle, long offset, int origin) {
    QIODevice& device = *static_cast<Stream*>(handle)->device;
    const qint64 from = origin == SEEK_CUR ? device.pos() : origin == SEEK_END ? device.size() : 0;
    return from + offset >= 0 && device.seek(from + offset) ? 0 : -1;
}

long Tell(fi_handle handle) {
    return static_cast<long>(static_cast<Stream*>(handle)->device->pos());
}

FreeImageIO functions = {ReadItems, WriteItems, SeekTo, Tell};

}  // namespace

void FreeBitmapDeleter::operator()(FIBITMAP* bitmap) const {
    FreeImage_Unload(bitmap);
}

void UseFreeImage() {
    static const bool ready = [] {
        FreeImage_Initialise(FALSE);
        FreeImage_SetOutputMessage(KeepMessage);
        // Raw files open as their embedded preview, which raw_preview.h finds.
        FreeImage_SetPluginEnabled(FIF_RAW, FALSE);
        // Its TIFF library talks to the terminal about fields that it does not know. What matters comes back
        // as a result.
        using Handler = void (*)(const char*, const char*, va_list);
        for (const char* name : {"TIFFSetErrorHandler", "TIFFSetWarningHandler"})
            if (auto* set = reinterpret_cast<Handler (*)(Handler)>(dlsym(RTLD_DEFAULT, name))) set(nullptr);
        return true;
    }();
    Q_UNUSED(ready);
}

FreeBitmap ToFreeBitmap(const QImage& picture, bool keepsAlpha) {
    UseFreeImage();
    const int width = picture.width();
    const int height = picture.height();
    QImage pixels = TakeImage(picture.size(), keepsAlpha ? QImage::Format_ARGB32 : QImage::Format_BGR888);
    if (pixels.isNull()) return nullptr;
    const ConstRows from = ReadRows(picture).FromBottom();
    uchar* const to = pixels.bits();
    const qsizetype step = pixels.bytesPerLine();
    ForEachRow(height, [&](int y) {
        uchar* row = to + y * step;
        if (keepsAlpha) {
            std::memcpy(row, from[y], sizeof(QRgb) * width);
            return;
        }
        for (int x = 0; x < width; ++x, row += 3) {
            const QRgb color = OnWhite(from[y][x]);
            row[FI_RGBA_RED] = static_cast<uchar>(qRed(color));
            row[FI_RGBA_GREEN] = static_cast<uchar>(qGreen(color));
            row[FI_RGBA_BLUE] = static_cast<uchar>(qBlue(color));
        }
    });
    FreeBitmap bitmap(
        FreeImage_ConvertFromRawBitsEx(FALSE, to, FIT_BITMAP, width, height, step, pixels.depth(),
                                       FI_RGBA_RED_MASK, FI_RGBA_GREEN_MASK, FI_RGBA_BLUE_MASK),
        {pixels});
    if (!bitmap) return nullptr;
    FreeImage_SetDotsPerMeterX(bitmap.get(), picture.dotsPerMeterX());
    FreeImage_SetDotsPerMeterY(bitmap.get(), picture.dotsPerMeterY());
    return bitmap;
}

QImage FromFreeBitmap(FIBITMAP* bitmap) {
    const int bytes =
        bitmap && FreeImage_GetImageType(bitmap) == FIT_BITMAP ? FreeImage_GetBPP(bitmap) / 8 : 0;
    if (bytes != 3 && bytes != 4) return {};
    const int width = FreeImage_GetWidth(bitmap);
    const int height = FreeImage_GetHeight(bitmap);
    if (!IsPictureSize(width, height)) return {};
    QImage picture = TakeImage(QSize(width, height), QImage::Format_ARGB32);
    if (picture.isNull()) return {};
    const Rows to = WriteRows(picture).FromBottom();
    const uchar* const from = FreeImage_GetBits(bitmap);
    const qsizetype step = FreeImage_GetPitch(bitmap);
    ForEachRow(height, [&](int y) {
        const uchar* row = from + y * step;
        if (bytes == 4) {
            std::memcpy(to[y], row, sizeof(QRgb) * width);
            return;
        }
        for (int x = 0; x < width; ++x, row += 3)
            to[y][x] = qRgb(row[FI_RGBA_RED], row[FI_RGBA_GREEN], row[FI_RGBA_BLUE]);
    });
    if (const int x = FreeImage_GetDotsPerMeterX(bitmap); x > 0) picture.setDotsPerMeterX(x);
    if (const int y = FreeImage_GetDotsPerMeterY(bitmap); y > 0) picture.setDotsPerMeterY(y);
    return picture;
}

FreeBitmap ReadFreeBitmap(QIODevice& device, int format, int flags, qint64* missing) {
    UseFreeImage();
    Stream stream{&device};
    constexpr int careful[] = {FIF_JPEG, FIF_PNG, FIF_TIFF, FIF_WEBP, FIF_J2K, FIF_JP2, FIF_MNG, FIF_JNG};
    stream.isNaive = std::find(std::begin(careful), std::end(careful), format) == std::end(careful);
    FreeBitmap bitmap;
    try {
        bitmap.reset(
            FreeImage_LoadFromHandle(static_cast<FREE_IMAGE_FORMAT>(format), &functions, &stream, flags));
    } catch (const char*) {
    }
    if (missing) *missing = stream.missing;
    return bitmap;
}

int FreeFormatOf(QIODevice& device) {
    UseFreeImage();
    Stream stream{&device};
    return FreeImage_GetFileTypeFromHandle(&functions, &stream, 0);
}

Status WriteFreeBitmap(FIBITMAP* bitmap, const QString& path, int format, int flags) {
    UseFreeImage();
    lastMessage.clear();
    QFile file(path);
    if (!file.open(QIODevice::ReadWrite | QIODevice::Truncate))
        return Status::Failed(u"无法写入文件：%1"_s.arg(file.errorString()));
    Stream stream{&file};
    const bool saved =
        FreeImage_SaveToHandle(static_cast<FREE_IMAGE_FORMAT>(format), bitmap, &functions, &stream, flags);
    if (stream.failed || !file.flush()) return Status::Failed(u"写入文件失败：%1"_s.arg(file.errorString()));
    if (!saved) return Status::Failed(u"图像无法以该格式保存。%1"_s.arg(lastMessage));
    return {};
}

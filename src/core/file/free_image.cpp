/*
 * Carries pictures between Qt and FreeImage. One set of callbacks lets the library read from a
 * QIODevice, the other lets it write to a C file; each gets a Stream or Output that lives on the
 * stack for a single call. ToFreeBitmap and FromFreeBitmap turn the rows over, since the library
 * counts them from the bottom. The functions that load, save, detect or make a bitmap call
 * UseFreeImage first, so its settings are in force before the library works.
 */
#include "core/file/free_image.h"

#include <FreeImage.h>
#include <tiffio.h>

#include <QFile>
#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>

#include "core/base/safe_file.h"
#include "core/picture/paint.h"
#include "core/picture/picture.h"
#include "core/picture/picture_memory.h"
#include "core/picture/pixel_pass.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The library reports through one function for the whole program; each thread keeps its own last words.
thread_local QString lastMessage;

// A later message replaces an earlier one, so after a failure the last one is shown.
void KeepMessage(FREE_IMAGE_FORMAT, const char* text) {
    lastMessage = QString::fromUtf8(text).trimmed();
}

// The library's view of an open device. It overlooks the early end of many files, so that is remembered here.
struct Stream {
    QIODevice* device;
    qint64 missing = 0;
};

unsigned ReadItems(void* buffer, unsigned size, unsigned count, fi_handle handle) {
    auto* stream = static_cast<Stream*>(handle);
    // A size of 0 would be divided by below.
    if (size == 0 || count == 0) return 0;
    const qint64 length = qint64(size) * count;
    const qint64 got = std::max<qint64>(0, stream->device->read(static_cast<char*>(buffer), length));
    // Counts only when not even one whole item came. Asking for 100 items of 1 byte with 40 left
    // returns 40 and misses nothing yet, as the library may just be filling a buffer; one item of
    // 100 bytes with 40 left misses 60.
    if (got < size) stream->missing += length - got;
    return static_cast<unsigned>(got / size);
}

int SeekTo(fi_handle handle, long offset, int origin) {
    QIODevice& device = *static_cast<Stream*>(handle)->device;
    const qint64 from = origin == SEEK_CUR ? device.pos() : origin == SEEK_END ? device.size() : 0;
    // 0 for success and -1 for failure, as fseek answers.
    return from + offset >= 0 && device.seek(from + offset) ? 0 : -1;
}

long Tell(fi_handle handle) {
    return static_cast<long>(static_cast<Stream*>(handle)->device->pos());
}

FreeImageIO reading = {ReadItems, nullptr, SeekTo, Tell};

// A file that is being written. Some encoders overlook a failed write and others try it again for ever, so
// they hear of none; the first failure is kept for the end.
struct Output {
    // Opened and closed by WriteFreeBitmap.
    FILE* file;
    int error = 0;

    static Output& Of(fi_handle handle) { return *static_cast<Output*>(handle); }
    void Check(bool done) {
        // A failure that leaves errno at 0 still needs a number, or it would pass for success at
        // the end.
        if (!done && error == 0) error = errno != 0 ? errno : EIO;
    }
};

FreeImageIO writing = {[](void* buffer, unsigned size, unsigned count, fi_handle handle) {
                           return unsigned(std::fread(buffer, size, count, Output::Of(handle).file));
                       },
                       [](void* buffer, unsigned size, unsigned count, fi_handle handle) {
                           Output& output = Output::Of(handle);
                           // After the first failure nothing more is written. Items of size 0 are
                           // skipped because fwrite returns 0 for them, which would look like a
                           // failure.
                           if (output.error == 0 && size > 0)
                               output.Check(std::fwrite(buffer, size, count, output.file) == count);
                           // Claims success in every case; WriteFreeBitmap reports the kept error.
                           return count;
                       },
                       [](fi_handle handle, long offset, int origin) {
                           Output& output = Output::Of(handle);
                           // Flushed first, so that a failure to write the buffered bytes is noted
                           // here and not lost in the seek.
                           output.Check(std::fflush(output.file) == 0);
                           return std::fseek(output.file, offset, origin);
                       },
                       [](fi_handle handle) { return std::ftell(Output::Of(handle).file); }};

// qRgb sets the alpha to 255, so pixels of 24 bits become opaque.
VEMO_WIDE void AddAlpha(const uchar* from, QRgb* to, int width) {
    for (int x = 0; x < width; ++x, from += 3)
        to[x] = qRgb(from[FI_RGBA_RED], from[FI_RGBA_GREEN], from[FI_RGBA_BLUE]);
}

}  // namespace

// Unloads the bitmap while `pixels` still holds the memory that it may point into; the image goes
// only with the deleter itself.
void FreeBitmapDeleter::operator()(FIBITMAP* bitmap) const {
    FreeImage_Unload(bitmap);
}

void UseFreeImage() {
    // A static local is set up once, even when several threads arrive together; the others wait
    // until it is ready.
    static const bool ready = [] {
        FreeImage_Initialise(FALSE);
        FreeImage_SetOutputMessage(KeepMessage);
        // Raw files open as their embedded preview, which raw_preview.h finds.
        FreeImage_SetPluginEnabled(FIF_RAW, FALSE);
        // Its TIFF library talks to the terminal about fields that it does not know. What matters comes back
        // as a result.
        TIFFSetErrorHandler(nullptr);
        TIFFSetWarningHandler(nullptr);
        return true;
    }();
    Q_UNUSED(ready);
}

FreeBitmap ToFreeBitmap(const QImage& picture, FourthByte fourth) {
    UseFreeImage();
    const int width = picture.width();
    const int height = picture.height();
    const bool isDropped = fourth == FourthByte::Dropped;
    QImage pixels = TakeImage(picture.size(), isDropped ? QImage::Format_BGR888 : QImage::Format_ARGB32);
    if (pixels.isNull()) return nullptr;
    // The library's first row is the lowest one, so the rows are taken from the bottom and written
    // in rising order.
    const ConstRows from = ReadRows(picture).FromBottom();
    uchar* const to = pixels.bits();
    const qsizetype step = pixels.bytesPerLine();
    ForEachRow(height, [&](int y) {
        uchar* row = to + y * step;
        if (!isDropped) {
            std::memcpy(row, from[y], sizeof(QRgb) * width);
            // Only an alpha can hide a colour. An ink in the fourth byte is copied as it is, since
            // 0 there does not mean that the pixel is invisible.
            if (fourth == FourthByte::Alpha) ForgetHiddenColors(reinterpret_cast<QRgb*>(row), width);
            return;
        }
        for (int x = 0; x < width; ++x, row += 3) {
            const QRgb color = OnWhite(from[y][x]);
            row[FI_RGBA_RED] = static_cast<uchar>(qRed(color));
            row[FI_RGBA_GREEN] = static_cast<uchar>(qGreen(color));
            row[FI_RGBA_BLUE] = static_cast<uchar>(qBlue(color));
        }
    });
    // FALSE makes the library use these pixels in place without copying them. The deleter
    // therefore gets a QImage that shares the same memory and keeps it alive as long as the
    // bitmap.
    FreeBitmap bitmap(
        FreeImage_ConvertFromRawBitsEx(FALSE, to, FIT_BITMAP, width, height, step, pixels.depth(),
                                       FI_RGBA_RED_MASK, FI_RGBA_GREEN_MASK, FI_RGBA_BLUE_MASK),
        {pixels});
    if (!bitmap) return nullptr;
    FreeImage_SetDotsPerMeterX(bitmap.get(), picture.dotsPerMeterX());
    FreeImage_SetDotsPerMeterY(bitmap.get(), picture.dotsPerMeterY());
    return bitmap;
}

bool HoldsPlainColors(FIBITMAP* bitmap) {
    // The type leaves out bitmaps with wider or fractional channels, whose rows CopyFreeRow would
    // misread.
    return bitmap && FreeImage_GetImageType(bitmap) == FIT_BITMAP &&
           (FreeImage_GetBPP(bitmap) == 24 || FreeImage_GetBPP(bitmap) == 32);
}

void CopyFreeRow(FIBITMAP* bitmap, int y, QRgb* to) {
    const int width = FreeImage_GetWidth(bitmap);
    const uchar* const from = FreeImage_GetScanLine(bitmap, FreeImage_GetHeight(bitmap) - 1 - y);
    if (FreeImage_GetBPP(bitmap) == 32)
        std::memcpy(to, from, sizeof(QRgb) * width);
    else
        AddAlpha(from, to, width);
}

QImage FromFreeBitmap(FIBITMAP* bitmap) {
    if (!HoldsPlainColors(bitmap)) return {};
    const int width = FreeImage_GetWidth(bitmap);
    const int height = FreeImage_GetHeight(bitmap);
    if (!IsPictureSize(width, height)) return {};
    QImage picture = TakeImage({width, height}, QImage::Format_ARGB32);
    if (picture.isNull()) return {};
    const Rows to = WriteRows(picture);
    ForEachRow(height, [&](int y) { CopyFreeRow(bitmap, y, to[y]); });
    // 0 stands for an unknown resolution; the new image then keeps its own default.
    if (const int x = FreeImage_GetDotsPerMeterX(bitmap); x > 0) picture.setDotsPerMeterX(x);
    if (const int y = FreeImage_GetDotsPerMeterY(bitmap); y > 0) picture.setDotsPerMeterY(y);
    return picture;
}

FreeBitmap ReadFreeBitmap(QIODevice& device, int format, int flags, qint64* missing) {
    UseFreeImage();
    Stream stream{&device};
    FreeBitmap bitmap(
        FreeImage_LoadFromHandle(static_cast<FREE_IMAGE_FORMAT>(format), &reading, &stream, flags));
    if (missing) *missing = stream.missing;
    return bitmap;
}

int FreeFormatOf(QIODevice& device) {
    UseFreeImage();
    Stream stream{&device};
    return FreeImage_GetFileTypeFromHandle(&reading, &stream, 0);
}

Status WriteFreeBitmap(FIBITMAP* bitmap, const QString& path, int format, int flags) {
    UseFreeImage();
    // This thread may still hold the message of an earlier call.
    lastMessage.clear();
    // Open for reading too, as the library is also given a function that reads back from the file.
    Output output{std::fopen(QFile::encodeName(path).constData(), "w+be")};
    if (!output.file) return WriteFailure(errno);
    const bool saved =
        FreeImage_SaveToHandle(static_cast<FREE_IMAGE_FORMAT>(format), bitmap, &writing, &output, flags);
    // Closing writes the last buffered bytes, so it can be the first step to fail, for instance on
    // a full disk.
    output.Check(std::fclose(output.file) == 0);
    // Comes before `saved`, because the library was told that every write succeeded and may report
    // success for a broken file.
    if (output.error != 0) return WriteFailure(output.error);
    if (!saved) return Status::Failed(u"图像无法以该格式保存。%1"_s.arg(lastMessage));
    return {};
}

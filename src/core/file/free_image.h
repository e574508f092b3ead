#pragma once

#include <QByteArray>
#include <QIODevice>
#include <QImage>
#include <memory>

#include "core/base/status.h"

// The small bridge to the image library. Its bitmaps stay inside this folder; everybody else sees pictures.

struct FIBITMAP;

struct FreeBitmapDeleter {
    void operator()(FIBITMAP* bitmap) const;
    QImage pixels;  // where the bitmap's pixels lie, if not in memory of the library
};
using FreeBitmap = std::unique_ptr<FIBITMAP, FreeBitmapDeleter>;

// Makes the library ready when it is first called.
void UseFreeImage();

// What the fourth byte of a pixel is. An alpha is dropped by laying the picture on white.
enum class FourthByte { Alpha, Dropped, Ink };

// A bitmap with the picture's pixels and resolution, in 24 bits when a byte is dropped, else in 32; null
// without memory. The colours of transparent pixels stay behind.
FreeBitmap ToFreeBitmap(const QImage& picture, FourthByte fourth = FourthByte::Alpha);

// Whether it has whole numbers in 24 or 32 bits; and a row of such a bitmap, counted from the top, as pixels.
bool HoldsPlainColors(FIBITMAP* bitmap);
void CopyFreeRow(FIBITMAP* bitmap, int y, QRgb* to);

// The picture of such a bitmap; null for others or without memory.
QImage FromFreeBitmap(FIBITMAP* bitmap);

// The library's number of the format that an open file's content shows; -1 for none.
int FreeFormatOf(QIODevice& device);

// Reads an open file. `missing` gets the bytes that the library asked for behind the file's end.
FreeBitmap ReadFreeBitmap(QIODevice& device, int format, int flags, qint64* missing = nullptr);

// Writes straight to `path`; the caller wraps it in WriteSafely.
Status WriteFreeBitmap(FIBITMAP* bitmap, const QString& path, int format, int flags);

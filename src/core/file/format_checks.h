#pragma once

#include <QByteArray>
#include <QIODevice>
#include <QSize>

// What the image library does not look at in the files that it reads. All of these look at an open file from
// its start, and leave it anywhere.

// The sides that a file names in its first bytes, for formats whose header the library can't read alone: time
// and memory are allowed by them. Empty when they can't be told. `format` is the library's number.
QSize NamedSize(QIODevice& file, int format);

// All that stands before the pixels of a JPEG file, as a file of one pixel. Asked for the header alone, the
// library still decodes the whole of a progressive one. No bytes when the file is out of the ordinary.
struct JpegHead {
    QByteArray bytes;
    QSize size;  // the true one
};
JpegHead ReadJpegHead(QIODevice& file);

// The bits that a pixel of a PNG file has before it is packed; 1 at least.
int PngBitsPerPixel(QIODevice& file);

// The colour profile of a PNG file; empty without one.
QByteArray PngProfile(QIODevice& file);

// A DDS file whose sides include its last blocks of 4 × 4 pixels. The library leaves those out, and shears
// the picture.
QByteArray DdsInWholeBlocks(QIODevice& file);

// Whether the pixels are all there. The library takes half a TGA or PSD file for a whole one, and lets rows
// that are too long run into their neighbours.
bool IsWholeTga(QIODevice& file);
bool IsWholePsd(QIODevice& file);

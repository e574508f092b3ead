#pragma once

#include <QByteArray>
#include <QIODevice>
#include <QSize>

// What the image library does not look at in the files that it reads. All of these look at an open file from
// its start, and leave it anywhere.

// The sides that a file names in its first bytes, so that a small one can't ask for gigabytes. Empty when
// they can't be told, and for formats whose headers the library reads safely. `format` is the library's
// number.
QSize NamedSize(QIODevice& file, int format);

// The colour profile of a PNG file; empty without one.
QByteArray PngProfile(QIODevice& file);

// Whether the pixels are all there. The library takes half a TGA file for a whole one, and writes where it
// should not when the rows of a PSD file are longer than the picture is wide; the toolkit fills half a
// bitmap.
bool IsWholeBmp(QIODevice& file);
bool IsWholeTga(QIODevice& file);
bool IsWholePsd(QIODevice& file);

#pragma once

#include <QByteArray>
#include <QIODevice>
#include <QImage>

#include "core/base/status.h"

// What the image library lacks for BMP files. Open files are left anywhere.

// A bitmap that was stored without its file header (".dib") with one in front; empty for any other file.
QByteArray WithBmpFileHeader(QIODevice& file);

// Whether the pixels are all there: the toolkit fills up half a bitmap.
bool IsWholeBmp(QIODevice& file);

// The picture of a bitmap that says by masks where its colours lie, which the library overlooks. Null for
// other bitmaps, and for damaged ones.
QImage ReadBmpWithMasks(QIODevice& file);

// Many programs leave the fourth byte of a bitmap unused: when every alpha is 0, the picture is opaque.
QImage OpaqueIfAlphaIsUnused(QImage picture);

// Puts the true lengths into the header of a packed file; the library writes those before packing.
Status MendBmpLengths(const QString& path);

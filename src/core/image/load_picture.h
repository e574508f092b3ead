#pragma once

#include <QByteArray>
#include <QImage>
#include <QSize>

#include "core/base/status.h"

// A picture from a file, and what the file says about it.
struct LoadedPicture {
    QImage picture;         // as ever: Format_ARGB32
    QByteArray iccProfile;  // the embedded colour profile; empty when there is none
    bool isCmyk = false;    // the file holds inks; the picture is their colours
    int bitsPerPixel = 0;   // in the file
    QSize fileSize;         // in the file, upright; differs from the picture's only when that was reduced
};

// Loads a picture file of any format that IsPictureFile knows. The extension says whether the file is a
// camera's raw file, whose embedded preview is opened; everything else is told by the content.
Result<LoadedPicture> LoadPicture(const QString& path);

// The same for previews and thumbnails: the picture is shrunk to fit into `within` (never enlarged), and
// formats that allow it are decoded small to begin with.
Result<LoadedPicture> LoadReducedPicture(const QString& path, const QSize& within);

// Size, depth, profile and colour mode alone; the picture stays null.
Result<LoadedPicture> LoadPictureInfo(const QString& path);

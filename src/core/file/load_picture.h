#pragma once

#include <QByteArray>
#include <QImage>
#include <QSize>

#include "core/base/status.h"
#include "core/color/profiles.h"

// A picture from a file, and what the file says about it.
struct LoadedPicture {
    QImage picture;         // as ever: Format_ARGB32
    QByteArray iccProfile;  // the embedded colour profile; empty when there is none
    bool isCmyk = false;    // the file holds inks; the picture is their colours
    int bitsPerPixel = 0;   // in the file
    QSize fileSize;         // in the file, upright; differs from the picture's only when that was reduced
    bool hasDamagedProfile = false;  // which is left out
    bool isCutOff = false;           // the file has lost its end, and with it a part of the picture
    bool hasMorePages = false;       // this is the first one of several
};

// Loads a picture file of any format that IsPictureFile knows. The extension says whether the file is a
// camera's raw file, whose embedded preview is opened; everything else is told by the content. A picture that
// is cut off is refused.
Result<LoadedPicture> LoadPicture(const QString& path);

// The same for opening it as a document, with its profile treated as the colour settings ask: a copy is left
// in the folder "My色彩文件", and the colours are converted from it when the policy says so. What went wrong
// with the profile alone is no reason not to open the picture, nor is a lost end; `notice` gets it, and that
// the file has other pages.
Result<LoadedPicture> LoadPictureInColors(const QString& path, const ColorSettings& settings,
                                          QString& notice);

// The same as LoadPicture for previews and thumbnails: the picture is shrunk to fit into `within` (never
// enlarged), and formats that allow it are decoded small to begin with.
Result<LoadedPicture> LoadReducedPicture(const QString& path, const QSize& within);

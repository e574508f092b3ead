#pragma once

#include <QImage>

#include "core/base/status.h"

// Pictures of the history on disk. A picture comes back byte for byte, the colours of transparent pixels
// included; the file is a TIFF that other programs read as well.

// Packs on the calling thread alone, about a second for 24 million pixels, so that it can run behind
// somebody's work. Nothing is left at `path` when it fails.
Status SavePackedTiff(const QImage& picture, const QString& path);

// Reads what SavePackedTiff wrote, with all processors.
Result<QImage> LoadTiff(const QString& path);

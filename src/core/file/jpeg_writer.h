#pragma once

#include <QImage>

#include "core/base/status.h"

// Transparent places become white paper. `quality` is libjpeg's, 1 … 100.

// Writes a JPEG straight from the picture's rows; FreeImage would want a copy of them first. `profile` may be
// empty.
Status SaveRgbJpeg(const QImage& picture, const QString& path, int quality, const QByteArray& profile);

// Writes a JPEG of four inks, which FreeImage can't. Readers take the values of such files as light, not as
// ink, so that R, G, B and no black come back as the colours they were.
Status SaveJpeg(const QImage& picture, const QString& path, int quality);

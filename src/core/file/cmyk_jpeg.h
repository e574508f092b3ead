#pragma once

#include <QImage>

#include "core/base/status.h"

// Writes a JPEG of four inks, which FreeImage can't. Readers take the values of such files as light, not as
// ink, so that R, G, B and no black come back as the colours they were. Transparent places become white
// paper. `quality` is libjpeg's, 1 … 100.
Status SaveJpeg(const QImage& picture, const QString& path, int quality);

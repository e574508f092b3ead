#pragma once

#include <QByteArray>
#include <QIODevice>

#include "core/base/status.h"

// The picture that a camera put into its raw file for viewing.
struct RawPreview {
    QByteArray file;      // a whole JPEG or PNM file of its own
    int orientation = 1;  // as the raw file tells it, 1 … 8; the preview itself may not know
};

// Looks through the file's directories and takes the largest preview. The sensor's data is never developed.
Result<RawPreview> DecodeRawFile(QIODevice& file);

#pragma once

#include <QFile>

#include "core/file/decode_picture.h"

// Both ends of the helper program "vemo_decoder", which lies with the data and is started for each file.

// DecodePicture in the helper. It is watched: one that dies, or takes more time or memory than a file of this
// size can need, or delivers another size than it announced, means a damaged file, and nothing else happens.
// When that befalls it over the embedded profile, only the profile is lost. Inside a `Work` it can be given
// up.
Result<LoadedPicture> DecodeApart(QFile& file, const DecodeRequest& request);

// While it lives, the helper for the next file is started ahead: loading its libraries takes a third as long
// as decoding a large JPEG.
struct DecoderInWaiting {
    DecoderInWaiting();
    ~DecoderInWaiting();
    Q_DISABLE_COPY_MOVE(DecoderInWaiting)
};

// All that the helper does.
int ServeDecoding(int argc, char** argv);

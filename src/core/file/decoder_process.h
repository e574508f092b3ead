#pragma once

#include <QFile>

#include "core/file/decode_picture.h"

// Both ends of the helper program "vemo_decoder", which lies with the data and is started for each file.

// DecodePicture in the helper. It is watched: one that dies, or takes more time or memory than a file of this
// size can need, or delivers another size than it announced, means a damaged file, and nothing else happens.
// When that befalls it over the embedded profile, only the profile is lost. Inside a `Work` it can be given
// up.
Result<LoadedPicture> DecodeApart(QFile& file, const DecodeRequest& request);

// All that the helper does.
int ServeDecoding(int argc, char** argv);

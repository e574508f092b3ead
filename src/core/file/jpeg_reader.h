#pragma once

#include <QByteArray>
#include <QImage>

// Decodes a grey or coloured JPEG straight into a picture of its size; the image library would fill a bitmap
// of its own first, and new memory costs as much as decoding. False for all that is not plainly sound: inks,
// another size, anything that libjpeg warns of.
bool ReadPlainJpeg(const QByteArray& file, QImage& picture);

#pragma once

#include <QIODevice>
#include <QRgb>
#include <QSize>
#include <functional>

// Decodes a grey or coloured JPEG from an open file straight into the rows that it is given, from the top;
// the image library would fill a bitmap of its own first, and new memory costs as much as decoding. False for
// all that is not plainly sound: inks, another size, anything that libjpeg warns of before the file's end.
// `isCutOff` tells whether the end is lost, and with it a part of the picture; a lost end mark alone is not.
bool ReadPlainJpeg(QIODevice& file, const QSize& size, const std::function<QRgb*()>& nextRow, bool& isCutOff);

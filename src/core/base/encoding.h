#pragma once

#include <QByteArray>

// Changes the encoding of a text. Bytes that are no character, or none that `to` has, become question marks.
QByteArray ConvertEncoding(const QByteArray& text, const char* from, const char* to);

/*
 * Converts a text with iconv, and gives it back unchanged if iconv can't convert between the two
 * encodings.
 */
#include "core/base/encoding.h"

#include <iconv.h>

#include <cerrno>

QByteArray ConvertEncoding(const QByteArray& text, const char* from, const char* to) {
    const iconv_t way = iconv_open(to, from);
    if (way == reinterpret_cast<iconv_t>(-1)) return text;
    QByteArray result(text.size() * 4 + 16, Qt::Uninitialized);
    char* in = const_cast<char*>(text.data());
    char* out = result.data();
    size_t left = text.size(), room = result.size();
    // A byte that iconv stops at is stepped over and the conversion resumes behind it; a full
    // buffer ends it.
    while (left > 0 && iconv(way, &in, &left, &out, &room) == static_cast<size_t>(-1) && errno != E2BIG) {
        ++in;
        --left;
        *out++ = '?';
        --room;
    }
    iconv_close(way);
    result.truncate(out - result.data());
    return result;
}

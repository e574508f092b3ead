#pragma once

#include <QImage>
#include <QRect>

// Whether two pictures of one size show the same inside `rect`; the colours of transparent pixels don't
// count. It looks no further than the first difference.
bool LookAlike(const QImage& a, const QImage& b, const QRect& rect);
// All of them, and their sizes and resolutions.
inline bool LookAlike(const QImage& a, const QImage& b) {
    return a.size() == b.size() && a.dotsPerMeterX() == b.dotsPerMeterX() && LookAlike(a, b, a.rect());
}

// Whether anything of a picture can be seen beside `inside`.
bool ShowsBeside(const QImage& picture, const QRect& inside);

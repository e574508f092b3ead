#pragma once

#include <QImage>
#include <QRect>

// Whether two pictures of one size show the same inside `rect`; the colours of transparent pixels don't
// count. It looks no further than the first difference.
bool LookAlike(const QImage& a, const QImage& b, const QRect& rect);

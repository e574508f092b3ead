#pragma once

#include <QImage>
#include <QRect>

#include "core/select/obj_select.h"

// Takes the red of a flash out of a circle in the middle of a box around an eye, and darkens it, most at its
// centre. The pupil is in per cent of the box, the darkening in per cent of black. Returns the rectangle that
// may have changed.
QRect DarkenPupil(QImage& picture, const CObjSelect& selection, const QRect& eye, int pupil, int darkening);

#pragma once

#include <QImage>

#include "core/blend/modes.h"
#include "core/select/obj_select.h"

// Pictures that thin out. Opacities and widths are in percent; angles are those of the dial, 0 up and 90 to
// the right.

// Makes the picture, or what is selected of it, more transparent: from one opacity to another along the
// angle.
void ApplyFade(QImage& picture, const CObjSelect& selection, int angle, int start, int end);

struct PasteIn {
    enum Falloff { None, FromMiddle, AlongAngle };
    Blend mode = Blend::Normal;
    int falloff = None;
    int angle = 90;
    int width = 50;  // the last part of the way, over which the picture thins out to nothing
    int opacity = 100;
};

// Lays `pasted` into the selection, its middle on that of the selection's box.
void ApplyPasteIn(QImage& picture, const CObjSelect& selection, const QImage& pasted, const PasteIn& how);

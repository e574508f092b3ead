#pragma once

#include <QImage>

#include "core/blend/modes.h"
#include "core/select/obj_select.h"

// A line along the edge of a selection.
struct EdgeStroke {
    enum Place { Inside, Centred, Outside };
    QRgb color = qRgb(0, 0, 0);
    int place = Centred;
    Blend mode = Blend::Normal;
    int width = 3;      // pixels, 1 … 100
    int opacity = 100;  // percent
};

void StrokeEdge(QImage& picture, const CObjSelect& selection, const EdgeStroke& stroke);

#pragma once

#include <QPointF>

#include "core/style/contour.h"
#include "core/style/style_paint.h"

struct Satin {
    bool on = false;
    int mode = 0;
    QRgb foreColor = kStyleRed;
    QRgb backColor = qRgb(0, 255, 0);
    int opacity = 50;               // per cent
    QPointF direction{0.75, 0.25};  // a place in parts of the selection's box, seen from its middle
    int distance = 10;              // per cent of the way there
    int size = 10;                  // twice the width of the blur
    int outline = 0;                // pixels over which the colours of the edge spread inwards
    Contour contour;
};

// A sheen of two colours: the back colour lies where two copies of the selection, moved apart, differ.
void RenderSatin(QImage& picture, const CObjSelect& selection, const Satin& satin);

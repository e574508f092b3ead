#pragma once

#include <QImage>
#include <QPointF>
#include <QSizeF>

// An ellipse on a picture, outside which it grows lighter, and a change of tone for all of it. Values are
// 0 … 200 and relative to the picture; as made, nothing changes.
struct Vignette {
    int width = 100;  // 200 is as wide as the picture
    int height = 100;
    int tilt = 100;    // each step turns by 11 degrees
    int across = 100;  // the centre, from the left edge
    int up = 100;      // and from the bottom
    int unwhiten = 0;  // moves channels away from their mean, and darkens
    int white = 200;
    int black = 0;
    int gain = 0;  // how fast the light grows with the distance from the ellipse
};

struct VignetteEllipse {
    QPointF centre;  // rows from the top
    QSizeF halfAxes;
    double degrees;  // against the clock
};
VignetteEllipse BuildVignetteEllipse(const Vignette& vignette, const QSize& picture);

// Alpha stays. An ellipse without width or height changes nothing.
void DrawVignette(QImage& picture, const Vignette& vignette);

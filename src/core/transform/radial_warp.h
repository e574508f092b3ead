#pragma once

#include <QImage>
#include <QPoint>
#include <numbers>

// Four effects about a centre. They read whole pixels and leave transparent ones as they are. Centres are
// pixels with rows counted from the top, and may lie outside; the formulas count rows from the bottom.
// `weight` (0 … 255) is how much of the new colour replaces the old one. Without memory the picture becomes
// null.

inline double DegToRad(double degrees) {
    return degrees * std::numbers::pi / 180;
}

// The ellipse in which a warp works: a pixel lies inside when its way from the centre, stretched by the
// scales, is shorter than the radius.
struct WarpArea {
    QPoint centre;
    double radius = 0;
    double scaleX = 1;
    double scaleY = 1;

    // The largest one in a picture.
    static WarpArea Inscribed(const QSize& size);
    bool Contains(int x, int y) const;
};

// Amounts are -100 … 100, one for each direction: above 0 the middle swells, below it shrinks. Pixels bring
// their alpha along.
void FisheyeWarp(QImage& picture, const WarpArea& area, int amountX, int amountY, int weight = 255);

// Turns the centre by the whole angle and the rim not at all. Pixels bring their alpha along.
void SwirlWarp(QImage& picture, const WarpArea& area, int degrees, int weight = 255);

// The samples of a zoom blur of `amount` per cent on a side of so many pixels. The same number gives the same
// look at every size of a picture.
inline int ZoomSamples(int side, int amount) {
    return side / 2 * amount / 100;
}

// Each pixel becomes the mean of its way outwards, in steps that lead 2 % farther from the centre, as far as
// the picture goes. The direction with fewer samples takes as many smaller steps. Alpha stays.
void RadialZoomBlur(QImage& picture, QPoint centre, int samplesX, int samplesY, int weight = 255);

// Each pixel becomes the mean of an arc of so many degrees, in whose middle it lies. Alpha stays.
void RadialRotateBlur(QImage& picture, QPoint centre, int degrees, int weight = 255);

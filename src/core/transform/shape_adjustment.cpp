/*
 * Runs two blurs and then two warps in place, each on the result of the one before.
 */
#include "core/transform/shape_adjustment.h"

#include "core/transform/radial_warp.h"

void ApplyRadialEffects(QImage& picture, const ShapeAdjustment& shape, int thumbnailHeight) {
    if (picture.isNull()) return;
    // Row height / 2 counted from the bottom: row 1 for a height of 4.
    const QPoint middle(picture.width() / 2, picture.height() - 1 - picture.height() / 2);
    const WarpArea area = WarpArea::Inscribed(picture.size());
    const int samples = ZoomSamples(thumbnailHeight, shape.zoom);
    RadialZoomBlur(picture, middle, samples, samples);
    RadialRotateBlur(picture, middle, shape.rotation);
    FisheyeWarp(picture, area, shape.fisheye, shape.fisheye);
    SwirlWarp(picture, area, shape.swirl);
}

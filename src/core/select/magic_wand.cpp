/*
 * Turns the flood region around a pixel into a selection, or combines it with the one there.
 */
#include "core/select/flood_mask.h"
#include "core/select/obj_select.h"

void CObjSelect::MagicWand(QPoint point, int tolerance, const QImage& layer, Combine mode) {
    const CMaskBitmap region = BuildFloodMask(layer, point, tolerance);
    if (!region.IsValid()) return;
    // Read before combining, which can change whether a selection exists.
    const bool alone = mode == Combine::New || !IsValid();
    CombineWith(region, mode, false, 255);
    if (alone && IsValid()) seed = point;
}

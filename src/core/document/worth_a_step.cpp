/*
 * Dismisses a change that looks the same, then merges the new channel picture into copies of the
 * composite, strip by strip, and stops at the first strip that differs.
 */
#include "core/document/worth_a_step.h"

#include "core/picture/look_alike.h"
#include "core/picture/picture.h"

bool IsWorthAStep(const CLayerImage& layer, const QImage& before, const QImage& after, const QRect& rect) {
    if (LookAlike(before, after, rect)) return false;
    if (layer.composite.isNull()) return true;
    constexpr int kStrip = 128;  // rows; nearly always the first ones tell
    const QRect box = rect & after.rect();
    for (int y = box.top(); y <= box.bottom(); y += kStrip) {
        const QRect strip = box & QRect(0, y, after.width(), kStrip);
        const QImage was = CopyRect(layer.composite, strip);
        QImage merged = was;
        // A strip that can't be copied or merged counts as a change.
        if (was.isNull() || !MergeChannel(merged, layer.mode, layer.shownChannel, CopyRect(after, strip)) ||
            merged != was)
            return true;
    }
    return false;
}

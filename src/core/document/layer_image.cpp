/*
 * Tests whether a mask reaches a layer's pixels, and keeps a selection for later.
 */
#include "core/document/layer_image.h"

#include <algorithm>

bool CLayerImage::Meets(const CMaskBitmap& mask) const {
    // Now in the mask's own coordinates. Without an overlap the box is empty and the loop never
    // runs.
    const QRect box = (mask.GetRect() & Bounds()).translated(-mask.GetOrigin());
    for (int y = box.top(); y <= box.bottom(); ++y) {
        const uchar* row = mask.GetRow(y) + box.left();
        if (std::any_of(row, row + box.width(), [](uchar value) { return value > 0; })) return true;
    }
    return false;
}

Status CLayerImage::CheckSelection() const {
    if (!selection.IsValid() || Meets(selection)) return {};
    return Status::Failed(QStringLiteral("选区在当前图层之外，图像没有改变。请先移动或取消选区。"));
}

void CLayerImage::KeepSelection() {
    if (selection.IsValid()) lastSelection = selection;
}

/*
 * Keeps a layer's slices and finds, adds and removes them by pixel. m_grid tells whether they came
 * from SplitEvenly, and DeleteAt goes by it: loose slices are just removed, grid cells are merged.
 */
#include "core/document/slice_set.h"

#include <algorithm>

void CSliceSet::AddSlice(int layerId, const QRect& rect) {
    if (layerId != m_layerId) slices.clear();
    m_layerId = layerId;
    m_grid = false;
    slices.push_back({rect});
}

void CSliceSet::SplitEvenly(int layerId, int columns, int rows, const QSize& layer) {
    m_layerId = layerId;
    m_grid = true;
    slices.clear();
    // The layer must be at least one pixel each way, since clamp needs its limits in order.
    columns = std::clamp(columns, 1, layer.width());
    rows = std::clamp(rows, 1, layer.height());
    const auto corner = [&](int i, int j) {
        // Multiplying before dividing spreads the remainder: 10 pixels in 3 columns give corners
        // at 0, 3, 6 and 10. Neighbours share a corner, so there are no gaps.
        return QPoint(i * layer.width() / columns, j * layer.height() / rows);
    };
    for (int j = 0; j < rows; ++j)
        for (int i = 0; i < columns; ++i)
            slices.push_back({QRect(corner(i, j), corner(i + 1, j + 1) - QPoint(1, 1))});
}

int CSliceSet::IndexAt(QPoint point) const {
    const auto area = [this](int i) { return qint64(slices[i].rect.width()) * slices[i].rect.height(); };
    int found = -1;
    // Of equal areas the first added wins.
    for (int i = 0; i < std::ssize(slices); ++i)
        if (slices[i].rect.contains(point) && (found < 0 || area(i) < area(found))) found = i;
    return found;
}

void CSliceSet::DeleteAt(QPoint point) {
    const int index = IndexAt(point);
    if (index < 0) return;
    if (!m_grid || slices.size() == 1) {
        slices.erase(slices.begin() + index);
        return;
    }
    // One pixel wider, to touch the neighbours, diagonal ones too. Deleting the middle of a 3 x 3
    // grid leaves one slice, without name or link.
    const QRect around = slices[index].rect.adjusted(-1, -1, 1, 1);
    QRect merged;
    std::erase_if(slices, [&](const CSliceRecord& slice) {
        if (slice.rect.intersects(around)) merged |= slice.rect;
        return slice.rect.intersects(around);
    });
    slices.push_back({merged});
}

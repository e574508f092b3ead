/*
 * Decides once, at construction, whether the selection counts as hollow, sets up a picture the
 * size of the box for what effects lay behind, and finally merges it under the picture.
 */
#include "core/style/surroundings.h"

#include <atomic>

// Each row adds its own sum to the shared counter once. Three empty pixels against two filled give
// 1, hence true; a tie gives false.
bool IsMostlyEmpty(const QImage& picture, const CMaskBitmap& selection) {
    const QRect area = selection.GetRect() & picture.rect();
    const ConstRows rows = ReadRows(picture);
    const SelectedPixels selected(selection);
    std::atomic<qint64> emptyLessFilled = 0;
    ForEachRow(area.height(), [&](int row) {
        const int y = area.top() + row;
        int sum = 0;
        for (int x = area.left(); x <= area.right(); ++x)
            if (selected(x, y)) sum += qAlpha(rows[y][x]) == 0 ? 1 : -1;
        emptyLessFilled += sum;
    });
    return emptyLessFilled > 0;
}

Surroundings::Surroundings(const QImage& picture, const CMaskBitmap& selection, const QRect& box)
    : m_selected(selection),
      m_edge(selection),
      m_hollow(!box.isEmpty() && IsMostlyEmpty(picture, selection)),
      m_box(box),
      m_behind(Needed(NewPicture(std::max(box.width(), 1), std::max(box.height(), 1)))),
      m_rows(WriteRows(m_behind)) {}

void Surroundings::MergeInto(QImage& picture) const {
    // The visit stays inside m_box, the only area Behind can index.
    ForEachPixelIn(picture, m_box, Random(), [this](QRgb& pixel, int x, int y, Random&) {
        if (const QRgb behind = Behind(x, y); qAlpha(behind) > 0)
            pixel = LayPaint(behind, pixel, qAlpha(pixel));
    });
}

#include "core/style/pattern_tile.h"

#include <algorithm>

namespace {

// For each place along one side of the box, the place along that side of the picture.
std::vector<int> Places(int box, int picture, qint64 fitted, int scale, int shift) {
    const qint64 tile = std::max<qint64>(1, fitted * scale / 100);
    std::vector<int> places(box);
    for (int i = 0; i < box; ++i)
        places[i] = static_cast<int>((i % tile * picture / tile + shift * picture / 100) % picture);
    return places;
}

}  // namespace

PatternTiles::PatternTiles(const QImage& picture, const QSize& box, int scale, QPoint shift)
    : m_picture(picture), m_pixels(ReadRows(m_picture).FromBottom()) {
    const QSize fitted = picture.size().scaled(box, Qt::KeepAspectRatio);
    m_columns = Places(box.width(), picture.width(), fitted.width(), scale, shift.x());
    m_rows = Places(box.height(), picture.height(), fitted.height(), scale, shift.y());
    std::ranges::reverse(m_rows);
}

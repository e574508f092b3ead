#include "core/select/magnetic_select.h"

#include <algorithm>
#include <cstdlib>

#include "core/base/geometry.h"
#include "core/base/ray_fan.h"
#include "core/color/color_match.h"
#include "core/picture/picture.h"

CMagnaticSelect::CMagnaticSelect(const QImage& layer, QPoint press, int width, int contrast)
    : m_layer(layer), m_width(width), m_contrast(contrast) {
    struct Side {
        int strongest = 0;
        int distance = 0;
    };
    const auto scan = [&](int direction) {
        Side side;
        if (!layer.rect().contains(press)) return side;
        const QRgb* row = ReadRows(layer)[press.y()];
        for (int i = 0, x = press.x(); i <= width && x >= 0 && x < layer.width(); ++i, x += direction) {
            const int step = PixelStep(row[x], row[press.x()]);
            side.strongest = std::max(side.strongest, step);
            if (step > contrast) {
                side.distance = i;
                break;
            }
        }
        return side;
    };
    const Side left = scan(-1), right = scan(1);
    // The end of what is there is no stronger than an edge between colours: the nearer one counts.
    const bool isEnd = std::max(left.strongest, right.strongest) > 255;
    const bool isRightNearer = right.distance > 0 && (left.distance == 0 || right.distance < left.distance);
    const bool toRight = isEnd                               ? isRightNearer
                         : right.strongest != left.strongest ? right.strongest > left.strongest
                                                             : right.distance > left.distance;
    // The corner on the left of the first other pixel to the right, or on the right of that to the left.
    m_shift.setX(toRight ? right.distance : std::min(0, 1 - left.distance));
    m_end = press + m_shift;
    m_outline.push_back(m_end);
}

void CMagnaticSelect::MoveTo(QPoint point) {
    const QPoint from = m_end;
    // On the far side of a shape the edge lies on the other side of the mouse, and the shift leads away from
    // it.
    std::optional<QPoint> edge = FindEdge(point + m_shift);
    if (!edge) edge = FindEdge(point);
    m_end = edge.value_or(point + m_shift);
    const Walk way(from, m_end);
    for (int step = 1; step <= way.Length(); ++step) {
        const QPoint p = way[step];
        m_outline.emplace_back(std::clamp(p.x(), 0, m_layer.width()), std::clamp(p.y(), 0, m_layer.height()));
    }
}

// The nearest pixel where the colour under the mouse ends, as a corner. It is looked for around the mouse,
// and counts as near to a point on the way there from the end of the outline. Of equally near ones the lowest
// is taken, then the leftmost.
std::optional<QPoint> CMagnaticSelect::FindEdge(QPoint mouse) const {
    if (!m_layer.rect().contains(mouse)) return {};
    const ConstRows colors = ReadRows(m_layer);
    const QRgb color = colors[mouse.y()][mouse.x()];
    const QRect box = QRect(QPoint(mouse.x() - m_width, mouse.y() - m_width / 2),
                            QPoint(mouse.x() + m_width, mouse.y() + m_width / 2)) &
                      m_layer.rect();
    const QPoint center = m_end + QPoint((mouse.x() - m_end.x()) * 3 / 5, (mouse.y() - m_end.y()) * 3 / 5);
    const auto isAlike = [&](int x, int y) {
        return colors.Contains(x, y) && IsPixelSimilar(colors[y][x], color, m_contrast);
    };
    int nearest = m_width;
    std::optional<QPoint> found;
    const auto searchRow = [&](int y) {
        if (y < box.top() || y > box.bottom()) return;
        const int end = std::min(box.right(), center.x() + nearest);
        for (int x = std::max(box.left(), center.x() - nearest); x <= end; ++x) {
            if (IsPixelSimilar(colors[y][x], color, m_contrast)) continue;
            const int distance = GetDistance(QPoint(x, y), center);
            const bool isFirst =
                found && distance == nearest && (y > found->y() || (y == found->y() && x < found->x()));
            if (distance >= nearest && !isFirst) continue;
            if (!isAlike(x - 1, y) && !isAlike(x + 1, y) && !isAlike(x, y - 1) && !isAlike(x, y + 1))
                continue;
            nearest = distance;
            found = QPoint(x, y);
        }
    };
    // Rows from near to far, until none can hold a nearer pixel.
    const int farthest = std::max(std::abs(box.top() - center.y()), std::abs(box.bottom() - center.y()));
    for (int i = 0; i <= std::min(farthest, nearest); ++i) {
        searchRow(center.y() + i);
        if (i > 0) searchRow(center.y() - i);
    }
    if (!found) return found;
    // The corner lies on that side of the pixel where the colour under the mouse begins.
    const auto [x, y] = std::pair(found->x(), found->y());
    return QPoint(!isAlike(x - 1, y) && isAlike(x + 1, y) ? x + 1 : x,
                  !isAlike(x, y - 1) && isAlike(x, y + 1) ? y + 1 : y);
}

void CMagnaticSelect::Select(CObjSelect& selection, Combine mode, const QRect& bounds) const {
    if (!selection.SelectPolygon(m_outline, mode, bounds)) selection.Clear();
}

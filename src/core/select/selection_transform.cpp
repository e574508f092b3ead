/*
 * Turns drags on a frame of nine handles into a rotated, scaled or distorted selection. Press
 * notes the held handle and the starting angle, Drag moves only the frame, and Release computes a
 * new mask from the stored original. Rotation adds up in an angle over several drags, scaling
 * lives in two opposite corners, and distortion in the handles themselves. Press has to come
 * before Drag, which measures from what it stored.
 */
#include "core/select/selection_transform.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "core/base/geometry.h"
#include "core/select/distort.h"

SelectionTransform::SelectionTransform(const CObjSelect& selection, Kind kind, const QRect& bounds)
    : m_kind(kind), m_original(selection), m_bounds(bounds | selection.GetRect()) {
    const QRect place = selection.GetRect();
    // The last corner lies one past the last pixel, so that the difference of the corners is the
    // size: a selection 100 wide at x = 10 has corners at 10 and 110.
    PlaceHandles(place.topLeft(), place.topLeft() + QPoint(place.width(), place.height()));
}

void SelectionTransform::PlaceHandles(QPoint first, QPoint last) {
    m_first = first;
    m_last = last;
    const QPoint half((last.x() - first.x()) / 2, (last.y() - first.y()) / 2);
    for (int i = 0; i < 9; ++i) m_handles[i] = first + QPoint(i / 3 * half.x(), i % 3 * half.y());
}

std::vector<std::vector<QPointF>> SelectionTransform::FrameLines() const {
    return FrameLinesThrough(m_handles, m_kind == Kind::Curves);
}

int SelectionTransform::HitTest(QPoint point, double reach) const {
    int hit = -1;
    for (int i = 0; i < 9; ++i) {
        const double distance = PointDistanceExact(point, m_handles[i]);
        if (distance >= reach) continue;
        // Shrinking the reach to each hit leaves the nearest handle; of two equally near, the
        // first wins.
        reach = distance;
        hit = i;
    }
    return hit;
}

void SelectionTransform::Press(QPoint point, double reach) {
    m_held = HitTest(point, reach);
    m_startAngle = GetAngle(point, m_handles[4]);
    m_turn = 0;
}

void SelectionTransform::Drag(QPoint point) {
    // Left plus width, not right(), because the frame's far corners lie one past the last pixel.
    point = QPoint(std::clamp(point.x(), m_bounds.left(), m_bounds.left() + m_bounds.width()),
                   std::clamp(point.y(), m_bounds.top(), m_bounds.top() + m_bounds.height()));
    switch (m_kind) {
        case Kind::Rotate: {
            m_turn = GetAngle(point, m_handles[4]) - m_startAngle;
            const double angle = (m_turned + m_turn) * std::numbers::pi / 180;
            const double sine = std::sin(angle), cosine = std::cos(angle);
            const QPoint centre = m_handles[4];
            // Starts from the unturned frame each time, so rounding the handles does not add up
            // while dragging.
            PlaceHandles(m_first, m_last);
            for (QPoint& handle : m_handles) {
                const QPointF arm = handle - centre;
                // With y pointing down this turns against the clock: at 90 degrees an arm of (10,
                // 0) becomes (0, -10), straight up.
                handle =
                    centre +
                    QPointF(arm.x() * cosine + arm.y() * sine, arm.y() * cosine - arm.x() * sine).toPoint();
            }
            break;
        }
        case Kind::Scale: {
            if (m_held < 0) break;
            const int column = m_held / 3, row = m_held % 3;
            // Only the sides that the held handle lies on follow the mouse; the centre handle
            // moves none. The corners may cross, which Release sorts out.
            QPoint first = m_first, last = m_last;
            if (column == 0) first.setX(point.x());
            if (column == 2) last.setX(point.x());
            if (row == 0) first.setY(point.y());
            if (row == 2) last.setY(point.y());
            PlaceHandles(first, last);
            break;
        }
        case Kind::Lines:
        case Kind::Curves:
            if (m_held >= 0) m_handles[m_held] = point;
            break;
    }
}

bool SelectionTransform::Release(CObjSelect& selection) {
    CObjSelect made = m_original;
    switch (m_kind) {
        case Kind::Rotate:
            // After an earlier 350 degrees, a turn of 30 gives 20. The mask is then turned by -20,
            // since CObjSelect::Rotate counts clockwise.
            m_turned = std::fmod(m_turned + m_turn, 360);
            m_turn = 0;
            made.Rotate(-qRound(m_turned));
            break;
        case Kind::Scale:
            if (m_first.x() == m_last.x() || m_first.y() == m_last.y()) return false;
            made.ScaleTo(
                QRect(QPoint(std::min(m_first.x(), m_last.x()), std::min(m_first.y(), m_last.y())),
                      QSize(std::abs(m_last.x() - m_first.x()), std::abs(m_last.y() - m_first.y()))));
            break;
        case Kind::Lines:
        case Kind::Curves: {
            const CMaskBitmap distorted = Distorted();
            if (!distorted.IsValid()) return false;
            made.CombineWith(distorted, Combine::New);
            break;
        }
    }
    m_held = -1;
    if (!made.IsValid()) return false;
    selection = made;
    return true;
}

// The handles stand on whole halves of the frame: with an odd size the last ones are a pixel short of the
// side.
CMaskBitmap SelectionTransform::Distorted() const {
    std::array<QPoint, 9> corners = m_handles;
    // With a width of 101 the half is 50 and the last column stands at 100, so 1 is added to reach
    // the side.
    for (int i = 0; i < 9; ++i)
        corners[i] +=
            QPoint(i / 3 == 2 ? m_original.GetWidth() % 2 : 0, i % 3 == 2 ? m_original.GetHeight() % 2 : 0);
    return DistortMask(m_original, corners, m_kind == Kind::Curves, m_bounds);
}

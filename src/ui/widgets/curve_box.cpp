/*
 * Shows a tone curve and lets the user edit it by points, by its two ends or by drawing freely. A
 * press, drag or key changes either m_curve, from which TakeCurve makes the table anew, or the
 * table itself, which m_drawn then marks as the thing to show. Moved is emitted as the curve
 * changes and Finished when a gesture or key step is complete. Places are points whose x is the
 * output and whose y is the input, so ToWidget and ToPlace swap the axes.
 */
#include "ui/widgets/curve_box.h"

#include <QKeyEvent>
#include <QLinearGradient>
#include <QMouseEvent>
#include <QPainter>
#include <algorithm>
#include <cmath>

#include "core/base/geometry.h"
#include "core/base/spline_curve.h"
#include "ui/look/style.h"

namespace {

constexpr int kRoom = 7;  // around the curve, for the marks of its ends
constexpr int kRamp = 12;
constexpr int kRampGap = 4;
constexpr double kMark = 4;

}  // namespace

// The table is made from m_curve, which therefore has to be constructed before it. Mouse tracking
// brings move events without a button held, which Pointed needs.
CurveBox::CurveBox(int side, QWidget* parent) : QWidget(parent), m_side(side), m_table(m_curve.Table()) {
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    setFocusPolicy(Qt::StrongFocus);
    setMouseTracking(true);
}

QSize CurveBox::sizeHint() const {
    // A side of 256 gives 270, and 286 with the ramps, so that one level takes one pixel.
    const int box = m_side + 2 * kRoom;
    const int ramp = m_ramps ? kRamp + kRampGap : 0;
    return QSize(box + ramp, box + ramp);
}

void CurveBox::ShowRamps(bool show) {
    m_ramps = show;
    // sizeHint depends on m_ramps, so the layout has to ask again.
    updateGeometry();
    update();
}

void CurveBox::SetHand(Hand hand) {
    m_hand = hand;
    // Ends a drag in progress, so that the next move does not carry on with the new hand. No
    // Finished is sent for it.
    m_pressed = false;
    setCursor(hand == Hand::Points ? Qt::ArrowCursor : Qt::CrossCursor);
    update();
}

void CurveBox::SetCurve(const ControlCurve& curve, int selected) {
    m_curve = curve;
    // An index that is not an inner point selects nothing.
    m_selected = m_curve.IsInner(selected) ? selected : -1;
    TakeCurve();
}

void CurveBox::SetDrawnTable(const std::array<uchar, 256>& table) {
    // m_curve stays as it was; the next TakeCurve replaces this table with the curve's own.
    m_table = table;
    m_drawn = true;
    update();
}

void CurveBox::TakeCurve() {
    m_table = m_curve.Table();
    m_drawn = false;
    update();
}

QRectF CurveBox::Area() const {
    const int ramp = m_ramps ? kRamp + kRampGap : 0;
    return QRectF(ramp + kRoom, kRoom, width() - ramp - 2 * kRoom, height() - ramp - 2 * kRoom);
}

QPointF CurveBox::ToWidget(QPointF place) const {
    // The half puts a level in the middle of its cell. With a side and area of 256, input 0 lies
    // 0.5 from the left and output 0 lies 0.5 above the bottom.
    const QRectF area = Area();
    return {area.left() + (place.y() + 0.5) * area.width() / m_side,
            area.bottom() - (place.x() + 0.5) * area.height() / m_side};
}

QPoint CurveBox::ToPlace(QPointF point) const {
    const QRectF area = Area();
    // floor and not a plain cast, which would turn -0.4 into 0 and count a point just left of the
    // area as inside. The result is not clamped: mouseMoveEvent needs to see that the pointer is
    // outside, and others call Held.
    const auto along = static_cast<int>(std::floor((point.x() - area.left()) * m_side / area.width()));
    const auto down = static_cast<int>(std::floor((point.y() - area.top()) * m_side / area.height()));
    return {m_side - 1 - down, along};
}

QPoint CurveBox::Held(QPoint place) const {
    return {std::clamp(place.x(), 0, m_side - 1), std::clamp(place.y(), 0, m_side - 1)};
}

void CurveBox::DrawRamps(QPainter& painter) const {
    const QRectF area = Area();
    const QRectF rising(0.5, area.top() + 0.5, kRamp - 1, area.height() - 1);
    const QRectF along(area.left() + 0.5, height() - kRamp + 0.5, area.width() - 1, kRamp - 1);
    QLinearGradient upwards(rising.bottomLeft(), rising.topLeft());
    QLinearGradient rightwards(along.topLeft(), along.topRight());
    for (QLinearGradient* greys : {&upwards, &rightwards}) {
        greys->setColorAt(0, Qt::black);
        greys->setColorAt(1, Qt::white);
    }
    painter.setPen(house::kLine);
    painter.setBrush(upwards);
    painter.drawRect(rising);
    painter.setBrush(rightwards);
    painter.drawRect(along);
}

void CurveBox::DrawCurve(QPainter& painter) const {
    QPolygonF line;
    if (m_drawn) {
        for (int level = 0; level < 256; ++level) line << ToWidget(QPointF(m_table[level], level));
    } else {
        const double most = m_side - 1;
        // The clamp keeps the line inside the area where the spline swings beyond the lowest or
        // highest level.
        for (const QPointF& point : CSplineCurve(m_curve.Points()).GenerateExact())
            line << ToWidget({std::clamp(point.x(), 0.0, most), std::clamp(point.y(), 0.0, most)});
    }
    painter.setPen(
        QPen(isEnabled() ? house::kText : house::kLine, 1.6, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.drawPolyline(line);
}

void CurveBox::DrawPoints(QPainter& painter) const {
    const int held = HeldPoint();
    for (int i = 0; i <= m_curve.LastPoint(); ++i) {
        const QPointF place = ToWidget(Held(m_curve.Points()[i]));
        painter.setPen(QPen(isEnabled() ? house::kAccent : house::kLine, 1.5));
        painter.setBrush(i == held ? house::kAccent : house::kField);
        // Inner points are round and the others square; the held one is filled.
        if (m_curve.IsInner(i))
            painter.drawEllipse(place, kMark, kMark);
        else
            painter.drawRect(QRectF(place - QPointF(kMark, kMark), QSizeF(2 * kMark, 2 * kMark)));
    }
}

void CurveBox::paintEvent(QPaintEvent*) {
    const QRectF area = Area();
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(hasFocus() ? house::kAccent : house::kLine);
    painter.setBrush(isEnabled() ? house::kField : house::kWindow);
    // The frame lies kRoom outside the area, less half a pixel, so the marks of the end points fit
    // within it.
    painter.drawRoundedRect(area.adjusted(0.5 - kRoom, 0.5 - kRoom, kRoom - 0.5, kRoom - 0.5), house::kRound,
                            house::kRound);
    painter.setPen(QPen(QColor(0, 0, 0, 26), 1));
    for (int i = 0; i <= 4; ++i) {
        // floor plus 0.5 puts the line on the middle of a pixel, which keeps it sharp under
        // antialiasing. With an area from 7 and 256 wide, i = 1 gives 70.75 and so 70.5.
        const double x = std::floor(area.left() + i * (area.width() - 1) / 4) + 0.5;
        const double y = std::floor(area.top() + i * (area.height() - 1) / 4) + 0.5;
        painter.drawLine(QPointF(x, area.top()), QPointF(x, area.bottom()));
        painter.drawLine(QPointF(area.left(), y), QPointF(area.right(), y));
    }
    // Comes before DrawRamps, which changes the pen.
    painter.drawLine(area.bottomLeft(), area.topRight());
    if (m_ramps) DrawRamps(painter);
    painter.setBrush(Qt::NoBrush);
    DrawCurve(painter);
    if (m_hand != Hand::Draw) DrawPoints(painter);
}

// The index that drags and arrow keys move, or -1 for none. Index 0 is a real point, so callers
// test for less than 0.
int CurveBox::HeldPoint() const {
    switch (m_hand) {
        case Hand::Points:
            return m_selected;
        case Hand::Start:
            return 0;
        case Hand::End:
            return m_curve.LastPoint();
        default:
            return -1;
    }
}

void CurveBox::MoveHeldPoint(QPoint place) {
    if (HeldPoint() < 0) return;
    // The place is clamped first, so a drag outside the box moves the point along its edge.
    // Finished is left to the caller, which knows when the gesture ends.
    m_curve.MovePoint(HeldPoint(), Held(place));
    TakeCurve();
    emit Moved();
}

void CurveBox::RemovePoint(int index) {
    // If the curve refuses, the selection stays and no signal is sent. A removal is complete at
    // once, so otherwise both signals follow.
    if (!m_curve.RemovePoint(index)) return;
    m_selected = -1;
    TakeCurve();
    emit Moved();
    emit Finished();
}

void CurveBox::mousePressEvent(QMouseEvent* event) {
    const QPoint place = ToPlace(event->position());
    if (event->button() == Qt::RightButton && m_hand == Hand::Points)
        RemovePoint(m_curve.HitTestPoint(place));
    if (event->button() != Qt::LeftButton) return;
    m_pressed = true;
    m_last = place;
    m_grip = QPoint();
    if (m_hand == Hand::Points) {
        update();
        m_selected = m_curve.HitTestPoint(place);
        if (m_curve.IsInner(m_selected)) {
            // The distance from pointer to point is kept through the drag, so the point does not
            // jump. A point at 100, 60 pressed at 102, 61 gives -2, -1, and a drag to 112, 71
            // moves it to 110, 70. The press alone moves nothing, hence the return.
            m_grip = m_curve.Points()[m_selected] - place;
            return;
        }
        // If no point can be inserted the index is negative, and the Drag below then moves
        // nothing.
        m_selected = m_curve.InsertPoint(Held(place));
    }
    Drag(place);
}

void CurveBox::Drag(QPoint place) {
    if (m_hand != Hand::Draw) return MoveHeldPoint(place + m_grip);
    // Takes the last place as well as the new one, which then becomes the start of the next step.
    // On the press both are the same.
    DrawIntoTable(m_table, m_last, place);
    m_last = place;
    m_drawn = true;
    update();
    emit Moved();
}

void CurveBox::mouseMoveEvent(QMouseEvent* event) {
    const QPoint place = ToPlace(event->position());
    // Clamping changes nothing exactly when the place is inside. A drag goes on outside, even
    // though PointedAway is sent.
    if (place == Held(place))
        emit Pointed(place.y(), place.x());
    else
        emit PointedAway();
    if (m_pressed) Drag(place);
}

void CurveBox::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton || !m_pressed) return;
    m_pressed = false;
    // Brings the table in line with the curve even after a press that moved nothing. With
    // Hand::Draw it would throw away what was drawn.
    if (m_hand != Hand::Draw) TakeCurve();
    emit Finished();
}

void CurveBox::leaveEvent(QEvent*) {
    emit PointedAway();
}

// A new point half-way to the next one.
void CurveBox::InsertByKey() {
    // With nothing selected the new point goes after the first one. A selected point is an inner
    // one, so a next point exists.
    const int from = std::max(m_selected, 0);
    const QPointF middle = QPointF(m_curve.Points()[from] + m_curve.Points()[from + 1]) / 2;
    const std::vector<QPoint> curve = CSplineCurve(m_curve.Points()).Generate();
    // The point is set on the present curve, at the place nearest to the middle, and not on the
    // straight line between the neighbours, which could bend the curve more.
    const auto nearest = std::min_element(curve.begin(), curve.end(), [middle](QPoint a, QPoint b) {
        return PointDistanceExact(a, middle) < PointDistanceExact(b, middle);
    });
    const int index = m_curve.InsertPoint(*nearest);
    if (index < 0) return;
    m_selected = index;
    TakeCurve();
    emit Moved();
    emit Finished();
}

void CurveBox::keyPressEvent(QKeyEvent* event) {
    const bool points = m_hand == Hand::Points;
    const int held = HeldPoint();
    const int step = event->modifiers() & Qt::ShiftModifier ? 10 : 1;
    const auto move = [&](int input, int output) {
        if (held < 0) return;
        // Places hold the output first, so the two arguments change order here.
        MoveHeldPoint(m_curve.Points()[held] + QPoint(output, input));
        emit Finished();
    };
    const auto choose = [&](int index) {
        // IsInner stops the choice at either end, leaving the last point chosen. Choosing only
        // repaints, as the curve is unchanged.
        if (!points || !m_curve.IsInner(index)) return;
        m_selected = index;
        update();
    };
    switch (event->key()) {
        case Qt::Key_Left:
            return move(-step, 0);
        case Qt::Key_Right:
            return move(step, 0);
        case Qt::Key_Up:
            return move(0, step);
        case Qt::Key_Down:
            return move(0, -step);
        case Qt::Key_PageUp:
            // With nothing held, Page Up starts at the first inner point and Page Down at the
            // last.
            return choose(held >= 0 ? held + 1 : 1);
        case Qt::Key_PageDown:
            return choose(held >= 0 ? held - 1 : m_curve.LastPoint() - 1);
        case Qt::Key_Insert:
            if (points) InsertByKey();
            return;
        case Qt::Key_Delete:
        case Qt::Key_Backspace:
            if (points) RemovePoint(held);
            return;
        default:
            QWidget::keyPressEvent(event);
    }
}

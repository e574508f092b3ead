/*
 * The dial keeps one bearing, wrapped to 0 to 359, and paints the needle from it. Mouse, wheel and
 * keys all go through Take, which emits Moved only when the wrapped angle has changed. Keys and
 * wheel add Finished at once by way of Turn, while a drag emits it at the release.
 */
#include "ui/widgets/radial_ctrl.h"

#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QPainterPath>
#include <cmath>

#include "core/base/geometry.h"
#include "ui/look/style.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kKnob = 52;
constexpr QPointF kCentre(kKnob / 2.0, kKnob / 2.0);
// With a knob of 52 the centre is at 26 and the radius is 25, which leaves one dot for the edge.
constexpr double kRadius = kKnob / 2.0 - 1;
constexpr int kBoxGap = 4;

}  // namespace

CRadialCtrl::CRadialCtrl(QWidget* parent) : QWidget(parent) {
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    setFocusPolicy(Qt::StrongFocus);
}

QSize CRadialCtrl::sizeHint() const {
    return QSize(kKnob, kKnob + (m_valueBox ? kBoxGap + house::kRowHeight : 0));
}

void CRadialCtrl::ShowValueBox(bool show) {
    m_valueBox = show;
    updateGeometry();
    update();
}

void CRadialCtrl::SetAngle(int angle) {
    // The remainder keeps its sign in C++, so a full turn is added before the second one: -45
    // becomes 315, and 405 becomes 45.
    m_angle = (angle % 360 + 360) % 360;
    update();
}

bool CRadialCtrl::Take(int angle) {
    const int before = m_angle;
    SetAngle(angle);
    // Compared after wrapping, so a turn by 360 counts as no change.
    if (m_angle == before) return false;
    emit Moved(m_angle);
    return true;
}

void CRadialCtrl::Turn(int degrees) {
    if (Take(m_angle + degrees)) emit Finished(m_angle);
}

void CRadialCtrl::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const QColor ink = isEnabled() ? house::kText : house::kLine;
    painter.setPen(QPen(hasFocus() ? house::kAccent : house::kLine, hasFocus() ? 2 : 1));
    painter.setBrush(isEnabled() ? house::kField : house::kWindow);
    painter.drawEllipse(kCentre, kRadius - 0.5, kRadius - 0.5);

    painter.save();
    painter.translate(kCentre);
    painter.setPen(QPen(house::kLine, 1));
    // Eight turns by 45° bring the painter upright again, so the needle's rotation below starts
    // from zero. Up is negative y: with a radius of 25 each mark runs from -21 to -18.5.
    for (int mark = 0; mark < 8; ++mark) {
        painter.drawLine(QPointF(0, 4 - kRadius), QPointF(0, 6.5 - kRadius));
        painter.rotate(45);
    }
    painter.rotate(m_angle);
    painter.setPen(QPen(ink, 1.6, Qt::SolidLine, Qt::RoundCap));
    painter.drawLine(QPointF(0, 6), QPointF(0, 11 - kRadius));
    QPainterPath head(QPointF(0, 5 - kRadius));
    head.lineTo(4.5, 13 - kRadius);
    head.lineTo(-4.5, 13 - kRadius);
    head.closeSubpath();
    painter.fillPath(head, ink);
    painter.setBrush(ink);
    painter.drawEllipse(QPointF(), 1.5, 1.5);
    painter.restore();

    if (!m_valueBox) return;
    const QRectF box(0.5, kKnob + kBoxGap + 0.5, kKnob - 1, house::kRowHeight - 1);
    painter.setPen(house::kLine);
    painter.drawRoundedRect(box, house::kRound, house::kRound);
    painter.setPen(ink);
    painter.drawText(box, Qt::AlignCenter, u"%1"_s.arg(m_angle, 3, 10, QChar(u'0')));
}

// The press alone does not move the needle: the dial can be taken hold of anywhere.
void CRadialCtrl::mousePressEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton) m_dragging = true;
}

void CRadialCtrl::mouseMoveEvent(QMouseEvent* event) {
    // At the very centre there is no direction to take.
    if (!m_dragging || event->position() == kCentre) return;
    // Turns an angle that grows the other way from the right into a bearing: 0 gives 450, wrapped
    // to 90, and 90 gives 360, wrapped to 0. The `::` is needed because the member GetAngle hides
    // the free function.
    Take(450 - static_cast<int>(std::lround(::GetAngle(event->position(), kCentre))));
}

void CRadialCtrl::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton || !m_dragging) return;
    m_dragging = false;
    emit Finished(m_angle);
}

void CRadialCtrl::wheelEvent(QWheelEvent* event) {
    // Without the focus the wheel belongs to the page that is being scrolled.
    if (!hasFocus()) return event->ignore();
    // Fine wheels send less than the 120 of a full notch, so the parts add up: three times 50
    // turns by 1° and leaves 30. Division and remainder both round towards zero, so this works
    // backwards too.
    m_wheel += event->angleDelta().y();
    Turn(m_wheel / 120);
    m_wheel %= 120;
}

void CRadialCtrl::keyPressEvent(QKeyEvent* event) {
    switch (event->key()) {
        case Qt::Key_Up:
        case Qt::Key_Right:
            return Turn(1);
        case Qt::Key_Down:
        case Qt::Key_Left:
            return Turn(-1);
        case Qt::Key_PageUp:
            return Turn(45);
        case Qt::Key_PageDown:
            return Turn(-45);
        case Qt::Key_Home:
        case Qt::Key_End:
            // Turns back to 0; if the needle is there already, no signal goes out.
            return Turn(-m_angle);
        default:
            QWidget::keyPressEvent(event);
    }
}

/*
 * Shows a gradient as a strip with its stops beside it, and lets the mouse and the keys select,
 * move and delete them. Painting, hit tests and dragging all take their geometry from a
 * GradientBar made from the present size. Moves go through MoveSelected, which writes into the
 * control's own gradient, while adding or editing a stop is just asked for by a signal. A drag
 * emits Moved and Changed at each step, then Finished and Changed at the release; a moving key
 * emits all three at once.
 */
#include "ui/widgets/gradient_ctrl.h"

#include <QHelpEvent>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QToolTip>
#include <algorithm>
#include <cmath>

#include "ui/look/style.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kLetGoDistance = 200;  // this far beside the strip a dragged stop goes back
// Positions run from 0 to 1, so an arrow key moves a stop by a fortieth of the strip and a page
// key by a tenth.
constexpr float kKeyStep = 0.025f;
constexpr float kPageStep = 0.1f;

// Clamps each coordinate by itself; a point inside the rectangle comes back as it is.
QPointF Nearest(const QRectF& rect, QPointF point) {
    return {std::clamp(point.x(), rect.left(), rect.right()),
            std::clamp(point.y(), rect.top(), rect.bottom())};
}

// Numbers of the lines in m_tooltips: the order here must match the text set in the constructor.
enum TooltipLine { DraggedLine, PegLine, StartLine, EndLine, StripLine };

}  // namespace

CGradientCtrl::CGradientCtrl(QWidget* parent)
    : QWidget(parent),
      m_tooltips(
          u"&SELPOS\nPosition: &SELPOS Colour: R &R G &G B &B\nColour: R &R G &G B &B\n"
          "Colour: R &R G &G B &B\nDouble Click to Add a New Peg"_s) {
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    setFocusPolicy(Qt::StrongFocus);
}

QSize CGradientCtrl::sizeHint() const {
    return QSize(266, minimumSizeHint().height() + 12);
}

// Each shown side of stops adds 19 to the height: 18 with none, 56 with both.
QSize CGradientCtrl::minimumSizeHint() const {
    const int sides = m_shown[0] + m_shown[1];
    return QSize(100, 18 + 19 * sides);
}

GradientBar CGradientCtrl::Bar() const {
    return {size(), {m_shown[0], m_shown[1]}};
}

// A stop is remembered by its id and looked up at each call, because its index can change when it
// is moved. An id of 0 means that m_selected holds the answer: the start, the end or nothing.
int CGradientCtrl::GetSelIndex() const {
    return m_selectedId ? m_gradient.IndexFromId(m_selectedId) : m_selected;
}

// Tells nobody; Select does the same and emits the signal. An index without a stop clears the
// selection.
void CGradientCtrl::SetSelIndex(int index) {
    m_selectedId = index >= 0 && m_gradient.HasPeg(index) ? m_gradient.GetPeg(index).GetId() : 0;
    m_selected = index == CGradient::kStartPeg || index == CGradient::kEndPeg ? index : CGradient::kNoPeg;
    update();
}

void CGradientCtrl::Select(int index) {
    SetSelIndex(index);
    emit SelectionChanged(index);
}

// The size hints depend on the shown sides, so the parent layout has to ask again.
void CGradientCtrl::SetPegSide(GradientBar::Side side, bool show) {
    m_shown[side] = show;
    updateGeometry();
    update();
}

// Gives the stop's index after the move, which may differ from the one before; callers must go on
// with the returned one. The start and the end have negative indices and stay where they are.
int CGradientCtrl::MoveSelected(float position) {
    const int index = GetSelIndex();
    if (index < 0) return CGradient::kNoPeg;
    const CPeg peg = m_gradient.GetPeg(index);
    update();
    return m_gradient.SetPeg(index, peg.color, position, peg.method);
}

void CGradientCtrl::DeleteSelected() {
    const int index = GetSelIndex();
    if (index < 0) return;
    m_gradient.RemovePeg(index);
    // The stop before takes over the selection, or the start when the first was removed. This
    // comes after the removal, since the id is looked up in the shortened gradient.
    Select(index > 0 ? index - 1 : CGradient::kStartPeg);
    emit Changed();
}

void CGradientCtrl::MoveByKey(float position) {
    emit Moved(MoveSelected(position));
    emit Finished(GetSelIndex());
    emit Changed();
}

void CGradientCtrl::DrawStrip(QPainter& painter, const GradientBar& bar) const {
    const QRectF strip = bar.StripRect();
    if (strip.width() < 1 || strip.height() < 1) return;
    // One colour for each pixel of the screen. The strip shows colours without their opacity.
    const double length = bar.IsVertical() ? strip.height() : strip.width();
    const std::vector<QRgb> colors =
        m_gradient.BuildColourTable(static_cast<int>(std::ceil(length * devicePixelRatioF())));
    const int count = static_cast<int>(colors.size());
    // The image is one pixel thick; drawing it into the strip stretches it across.
    QImage line(bar.IsVertical() ? 1 : count, bar.IsVertical() ? count : 1, QImage::Format_RGB32);
    for (int i = 0; i < count; ++i)
        line.setPixel(bar.IsVertical() ? 0 : i, bar.IsVertical() ? i : 0, colors[i]);
    painter.drawImage(strip, line);
    const double frame = hasFocus() ? 2 : 1;
    painter.setPen(QPen(hasFocus() ? house::kAccent : house::kLine, frame));
    // A pen is centred on its path, so moving the path out by half its width keeps the frame off
    // the colours.
    painter.drawRect(strip.adjusted(-frame / 2, -frame / 2, frame / 2, frame / 2));
}

// The start and the end are squares, the others triangles that point at the strip.
void CGradientCtrl::DrawPeg(QPainter& painter, const GradientBar& bar, int index,
                            GradientBar::Side side) const {
    const QRectF place = bar.GetPegRect(m_gradient, index, side);
    const double angle = bar.IsVertical() ? 90 : 0;
    const bool isSquare = index < 0;
    // Both shapes lie around the origin, and the triangle points down, as needed above a
    // horizontal strip. The rotation below turns it for the other side and for a vertical strip.
    const QPolygonF shape = isSquare ? QPolygonF({{-4, -4}, {4, -4}, {4, 4}, {-4, 4}})
                                     : QPolygonF({{0, 4.5}, {-4, -4.5}, {4, -4.5}});
    painter.save();
    painter.translate(place.center());
    painter.rotate(side == GradientBar::RightOrTop ? angle : angle + 180);
    // The wide accent line goes first; the thin outline and the filling then cover its middle and
    // leave a rim around the selected shape.
    if (index == GetSelIndex()) {
        painter.setPen(QPen(house::kAccent, 5, Qt::SolidLine, Qt::SquareCap, Qt::RoundJoin));
        painter.drawPolygon(shape);
    }
    painter.setPen(QPen(house::kText, 1, Qt::SolidLine, Qt::SquareCap, Qt::RoundJoin));
    painter.setBrush(QColor(m_gradient.GetPeg(index).color));
    painter.drawPolygon(shape);
    painter.restore();
}

void CGradientCtrl::paintEvent(QPaintEvent*) {
    const GradientBar bar = Bar();
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    if (!isEnabled()) painter.setOpacity(0.35);
    DrawStrip(painter, bar);
    const QRectF strip = bar.StripRect();
    for (GradientBar::Side side : {GradientBar::RightOrTop, GradientBar::LeftOrBottom}) {
        if (!m_shown[side]) continue;
        // What a press finds first is drawn last. Lines tie the squares to the ends of the strip.
        painter.setPen(house::kText);
        for (int end : {CGradient::kStartPeg, CGradient::kEndPeg}) {
            const QRectF square = bar.GetPegRect(m_gradient, end, side);
            const QPointF foot = Nearest(strip, square.center());
            painter.drawLine(Nearest(square, foot), foot);
        }
        for (int i = m_gradient.GetPegCount() - 1; i >= 0; --i) DrawPeg(painter, bar, i, side);
        DrawPeg(painter, bar, CGradient::kStartPeg, side);
        DrawPeg(painter, bar, CGradient::kEndPeg, side);
    }
}

void CGradientCtrl::mousePressEvent(QMouseEvent* event) {
    const GradientBar bar = Bar();
    const int index = bar.HitTest(m_gradient, event->position());
    if (event->button() == Qt::RightButton && index != CGradient::kNoPeg) {
        Select(index);
        emit PegEditWanted(index);
    }
    if (event->button() != Qt::LeftButton) return;
    m_pressed = true;
    m_pressPoint = event->position();
    // The distance from the stop to the pointer, kept so that the stop does not jump when it is
    // taken: pressed at 103 with the stop at 100, it is 3, and a pointer at 150 then puts the stop
    // at 147.
    m_grip = index < 0 ? 0 : bar.Along(m_pressPoint) - bar.PosToPixel(m_gradient.GetPeg(index).position);
    // A press beside all stops clears the selection, and the moves that follow then do nothing.
    Select(index);
}

void CGradientCtrl::mouseMoveEvent(QMouseEvent* event) {
    if (!m_pressed || GetSelIndex() < 0) return;
    const GradientBar bar = Bar();
    const bool letGo = std::abs(bar.Across(event->position()) - bar.Across(m_pressPoint)) > kLetGoDistance;
    // Once let go, the press point less the grip is just where the stop stood. The button is still
    // down, so coming nearer again takes the stop along once more.
    const double place = bar.Along(letGo ? m_pressPoint : event->position()) - m_grip;
    const int index = MoveSelected(bar.PixelToPos(place));
    QToolTip::showText(event->globalPosition().toPoint(), Tooltip(DraggedLine, m_gradient.GetPeg(index)),
                       this);
    emit Moved(index);
    emit Changed();
}

void CGradientCtrl::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton || !m_pressed) return;
    m_pressed = false;
    const int index = GetSelIndex();
    if (index == CGradient::kNoPeg) return;
    QToolTip::hideText();
    // Also sent after a plain click on a stop or an end, without any move.
    emit Finished(index);
    emit Changed();
}

// Qt sends this in place of the second press, so m_pressed stays false and the release after it
// does nothing. The new stop is wanted with the colour that the gradient already has at that
// place.
void CGradientCtrl::mouseDoubleClickEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    const GradientBar bar = Bar();
    const int index = bar.HitTest(m_gradient, event->position());
    if (index != CGradient::kNoPeg && index != GetSelIndex()) Select(index);
    const float position = bar.PixelToPos(bar.Along(event->position()));
    emit NewPegWanted(position, m_gradient.ColourFromPosition(position));
}

// Tab goes from the start through the stops to the end before it leaves the control.
bool CGradientCtrl::focusNextPrevChild(bool next) {
    const int count = m_gradient.GetPegCount();
    const int index = GetSelIndex();
    // Places in that order: 0 for no selection, 1 for the start, count + 2 for the end.
    const int place = index >= 0                      ? index + 2
                      : index == CGradient::kStartPeg ? 1
                      : index == CGradient::kEndPeg   ? count + 2
                                                      : 0;
    // With two stops the places are 1 for the start, 2 and 3 for the stops and 4 for the end. Tab
    // from 4 leads to 5, and Shift+Tab from 1 to 0: both leave the control.
    const int to = place + (next ? 1 : -1);
    if (to < 1 || to > count + 2) return QWidget::focusNextPrevChild(next);
    Select(to == 1 ? CGradient::kStartPeg : to == count + 2 ? CGradient::kEndPeg : to - 2);
    return true;
}

void CGradientCtrl::keyPressEvent(QKeyEvent* event) {
    const int index = GetSelIndex();
    const CPeg peg = GetSelPeg();
    // These keys also work on the start and the end; those further below need a stop that can move
    // or be removed.
    if (index != CGradient::kNoPeg) {
        switch (event->key()) {
            case Qt::Key_Return:
            case Qt::Key_Enter:
            case Qt::Key_Space:
                emit PegEditWanted(index);
                return;
            case Qt::Key_Insert:
                emit NewPegWanted(peg.position, peg.color);
                return;
        }
    }
    if (index >= 0) {
        switch (event->key()) {
            case Qt::Key_Backspace:
            case Qt::Key_Delete:
                return DeleteSelected();
            case Qt::Key_PageUp:
                return MoveByKey(peg.position - kPageStep);
            case Qt::Key_PageDown:
                return MoveByKey(peg.position + kPageStep);
            case Qt::Key_Home:
                return MoveByKey(0);
            case Qt::Key_End:
                return MoveByKey(1);
            case Qt::Key_Left:
            case Qt::Key_Up:
                return MoveByKey(peg.position - kKeyStep);
            case Qt::Key_Right:
            case Qt::Key_Down:
                return MoveByKey(peg.position + kKeyStep);
        }
    }
    // What is not used here goes to the base class, which ignores it so that the parent can have
    // it.
    QWidget::keyPressEvent(event);
}

// Takes one line of the template and fills in the values. A red of 10 is 0A for &HEXR, 0.039 for
// &FLOATR and 10 for &R.
QString CGradientCtrl::Tooltip(int line, const CPeg& peg) const {
    QString text = m_tooltips.section(u'\n', line, line);
    text.replace(u"&&"_s, u"&"_s);
    text.replace(u"&SELPOS"_s, QString::number(peg.position, 'f', 2));
    const std::pair<QChar, int> channels[] = {
        {u'R', qRed(peg.color)}, {u'G', qGreen(peg.color)}, {u'B', qBlue(peg.color)}};
    for (const auto& [name, value] : channels) {
        text.replace(u"&HEX"_s + name, u"%1"_s.arg(value, 2, 16, QChar(u'0')).toUpper());
        text.replace(u"&FLOAT"_s + name, QString::number(value / 255.0, 'f', 3));
        text.replace(u"&"_s + name, QString::number(value));
    }
    return text;
}

bool CGradientCtrl::event(QEvent* event) {
    if (event->type() != QEvent::ToolTip) return QWidget::event(event);
    const auto* help = static_cast<QHelpEvent*>(event);
    const GradientBar bar = Bar();
    const int index = bar.HitTest(m_gradient, help->pos());
    QString text;
    if (index != CGradient::kNoPeg) {
        const int line = index == CGradient::kStartPeg ? StartLine
                         : index == CGradient::kEndPeg ? EndLine
                                                       : PegLine;
        text = Tooltip(line, m_gradient.GetPeg(index));
    } else if (bar.StripRect().contains(help->pos())) {
        text = m_tooltips.section(u'\n', StripLine, StripLine);
    }
    // Away from the stops and the strip the text is empty, which makes Qt hide a tip that is still
    // showing.
    QToolTip::showText(help->globalPos(), text, this);
    return true;
}

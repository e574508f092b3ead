/*
 * Provides a form row with a small square that edits a point owned by the caller. Mouse and arrow
 * keys both end in MoveTo(), which works with shares of the square from 0 to 1, writes the point
 * and tells the form. Painting goes the other way, from the point to its share. The box keeps
 * references to form and point, so both must outlive it.
 */
#include "ui/style/point_box.h"

#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <algorithm>

#include "ui/look/style.h"

namespace {

constexpr int kSide = 52;
constexpr double kMark = 3.5;
constexpr double kKeyStep = 1.0 / 16;

class PointBox : public QWidget {
  public:
    PointBox(BoundForm& form, QPointF& point, const QRectF& range)
        : m_form(form), m_point(point), m_range(range) {
        setFixedSize(kSide, kSide);
        setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
        setFocusPolicy(Qt::StrongFocus);
        setCursor(Qt::CrossCursor);
    }

  protected:
    void paintEvent(QPaintEvent*) override {
        const QPointF mark = Area().topLeft() + Share() * Area().width();
        const QColor ink = isEnabled() ? house::kAccent : house::kLine;
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(hasFocus() ? house::kAccent : house::kLine);
        painter.setBrush(isEnabled() ? house::kField : house::kWindow);
        painter.drawRoundedRect(QRectF(rect()).adjusted(0.5, 0.5, -0.5, -0.5), house::kRound, house::kRound);
        painter.setPen(house::kLine);
        painter.drawEllipse(Area());
        painter.setPen(ink);
        painter.setBrush(ink);
        painter.drawLine(Area().center(), mark);
        painter.drawEllipse(mark, kMark, kMark);
    }
    void mousePressEvent(QMouseEvent* event) override { mouseMoveEvent(event); }
    void mouseMoveEvent(QMouseEvent* event) override {
        if (event->buttons() & Qt::LeftButton)
            MoveTo((event->position() - Area().topLeft()) / Area().width());
    }
    void keyPressEvent(QKeyEvent* event) override {
        const int key = event->key();
        // Gives -1, 0 or 1 for either axis. Other keys leave it null and go to QWidget, which
        // ignores them so that the dialog can have them.
        const QPointF way((key == Qt::Key_Right) - (key == Qt::Key_Left),
                          (key == Qt::Key_Down) - (key == Qt::Key_Up));
        way.isNull() ? QWidget::keyPressEvent(event) : MoveTo(Share() + way * kKeyStep);
    }

  private:
    // The margin of 4.5 leaves room for the mark at the edge: 52 pixels become a square of 43.
    QRectF Area() const { return QRectF(rect()) - (QMarginsF() + (kMark + 1)); }
    // The width serves both axes, so the range must be square and not empty. In a range from -0.5
    // with width 2, the point 0.5 has share 0.5, and one key step moves it by 0.125.
    QPointF Share() const { return (m_point - m_range.topLeft()) / m_range.width(); }
    void MoveTo(QPointF share) {
        // A drag may leave the widget while the button is held; the point then stops at the edge.
        const QPointF held(std::clamp(share.x(), 0.0, 1.0), std::clamp(share.y(), 0.0, 1.0));
        m_point = m_range.topLeft() + held * m_range.width();
        update();
        m_form.TellChanged();
    }

    BoundForm& m_form;
    QPointF& m_point;
    const QRectF m_range;
};

}  // namespace

FieldRow* AddPointRow(BoundForm& form, const QString& label, QPointF& point, const QRectF& range) {
    return form.Add(label, new PointBox(form, point, range));
}

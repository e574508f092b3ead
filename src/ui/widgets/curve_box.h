#pragma once

#include <QWidget>
#include <array>

#include "core/base/control_curve.h"

// A square in which a curve is shaped: what goes in lies along the bottom, what comes out rises. Points on
// the curve are clicked in, dragged, and removed with the right button; or the curve is drawn free-hand.
// Keys: Page Up and Page Down choose a point, arrows move it (with Shift by ten), Insert adds one, Delete
// removes it.
class CurveBox : public QWidget {
    Q_OBJECT

  public:
    // What the left button does. The ends of the curve move only when they are asked for.
    enum class Hand { Points, Start, End, Draw };

    // `side` places each way; 256 for a curve of levels.
    explicit CurveBox(int side = 256, QWidget* parent = nullptr);

    void SetHand(Hand hand);
    Hand GetHand() const { return m_hand; }

    // Neither tells anybody.
    void SetCurve(const ControlCurve& curve, int selected = -1);
    const ControlCurve& Curve() const { return m_curve; }
    int SelectedPoint() const { return m_selected; }  // -1 without one

    // What each level becomes: by the curve, or as drawn, until the points change again.
    const std::array<uchar, 256>& Table() const { return m_table; }
    bool IsDrawn() const { return m_drawn; }
    void SetDrawnTable(const std::array<uchar, 256>& table);  // tells nobody

    // Grey ramps along the left and the bottom.
    void ShowRamps(bool show);

    QSize sizeHint() const override;

  signals:
    void Moved();     // the curve changes
    void Finished();  // its shape is final: at each release, after a key
    void Pointed(int input, int output);
    void PointedAway();

  protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void leaveEvent(QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

  private:
    QRectF Area() const;
    QPointF ToWidget(QPointF place) const;
    QPoint ToPlace(QPointF point) const;  // also beyond the square
    QPoint Held(QPoint place) const;
    int HeldPoint() const;  // the point that the mouse and the keys move
    void MoveHeldPoint(QPoint place);
    void Drag(QPoint place);
    void RemovePoint(int index);
    void InsertByKey();
    void TakeCurve();
    void DrawRamps(QPainter& painter) const;
    void DrawCurve(QPainter& painter) const;
    void DrawPoints(QPainter& painter) const;

    const int m_side;
    ControlCurve m_curve;
    std::array<uchar, 256> m_table;
    bool m_drawn = false;  // the table was drawn, not made from the curve
    Hand m_hand = Hand::Points;
    int m_selected = -1;
    bool m_ramps = true;
    bool m_pressed = false;
    QPoint m_last;  // where the drawing hand was
    QPoint m_grip;  // from the place where a point was taken hold of to the point
};

#pragma once

#include <QWidget>

#include "core/base/gradient_bar.h"

// Shows a gradient as a strip of colours and lets its stops be chosen, moved and removed, by mouse and by
// keys. New stops and new colours are the owner's business: the control asks for them. Stops are named by the
// indices of CGradient.
class CGradientCtrl : public QWidget {
    Q_OBJECT

  public:
    explicit CGradientCtrl(QWidget* parent = nullptr);

    // The gradient that is edited. Who changes it calls update().
    CGradient& GetGradient() { return m_gradient; }
    const CGradient& GetGradient() const { return m_gradient; }

    // The selection stays with its stop while others are added, moved or removed. Setting it tells nobody.
    int GetSelIndex() const;
    void SetSelIndex(int index);
    CPeg GetSelPeg() const { return m_gradient.GetPeg(GetSelIndex()); }

    // Both do nothing unless a stop between start and end is selected.
    int MoveSelected(float position);
    void DeleteSelected();

    // Stops are shown on the right or top side unless this says otherwise.
    void SetPegSide(GradientBar::Side side, bool show);

    // Five lines of text, for a stop that is dragged, any other stop, the start, the end and the strip.
    // &SELPOS stands for the position, &R &G &B, &HEXR … and &FLOATR … for the colour.
    void SetTooltipTemplate(const QString& lines) { m_tooltips = lines; }

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

  signals:
    void SelectionChanged(int index);
    void Moved(int index);     // a stop moves
    void Finished(int index);  // it has come to rest: at the release, after a key
    void Changed();            // after each of these two, and after a removal
    void NewPegWanted(float position, QRgb color);
    void PegEditWanted(int index);

  protected:
    bool event(QEvent* event) override;
    bool focusNextPrevChild(bool next) override;
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

  private:
    GradientBar Bar() const;
    void Select(int index);
    void MoveByKey(float position);
    QString Tooltip(int line, const CPeg& peg) const;
    void DrawStrip(QPainter& painter, const GradientBar& bar) const;
    void DrawPeg(QPainter& painter, const GradientBar& bar, int index, GradientBar::Side side) const;

    CGradient m_gradient;
    bool m_shown[2] = {true, false};
    QString m_tooltips;
    int m_selected = CGradient::kNoPeg;  // start, end or none, unless m_selectedId names a stop
    int m_selectedId = 0;
    bool m_pressed = false;
    QPointF m_pressPoint;
    double m_grip = 0;  // from the middle of the stop to the place where it was taken hold of
};

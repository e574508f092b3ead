#pragma once

#include <QAbstractButton>
#include <QImage>

// A button with a shaded, slightly grainy face that lights up under the mouse. Checkable and auto-exclusive
// like any button; its tooltip may say something else while it is checked.
class CShadeButton : public QAbstractButton {
    Q_OBJECT

  public:
    explicit CShadeButton(const QString& text = QString(), QWidget* parent = nullptr);

    // Percentages: how much lighter the face is under the mouse, and how far it is tinted towards `color`.
    void SetShade(int pattern, int grain, int highlight, int tint, QRgb color);
    void SetToolTipText(const QString& tip, const QString& checkedTip = QString());

    QSize sizeHint() const override;

  protected:
    void paintEvent(QPaintEvent* event) override;
    void enterEvent(QEnterEvent* event) override;
    void leaveEvent(QEvent* event) override;
    void changeEvent(QEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override { mousePressEvent(event); }

  private:
    void MakeFaces();
    void ShowTip();

    int m_pattern = -1;  // none: a plain face
    int m_grain = 0;
    int m_highlight = 0;
    int m_tint = 0;
    QRgb m_color = 0;
    QImage m_face;
    QImage m_litFace;
    QString m_tip;
    QString m_checkedTip;
};

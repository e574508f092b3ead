#pragma once

#include <QImage>
#include <QWidget>

// The two planes on which a colour is picked by eye. Hue, saturation and value are 0 … 1. Both can be moved
// with the mouse and the arrow keys.

// Saturation to the right, value upwards, for one hue.
class ColorField : public QWidget {
    Q_OBJECT

  public:
    explicit ColorField(QWidget* parent = nullptr);

    void SetColor(double hue, double saturation, double value);
    QSize sizeHint() const override { return QSize(264, 264); }

  signals:
    void Picked(double saturation, double value);

  protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

  private:
    QRect Plane() const { return rect().adjusted(1, 1, -1, -1); }
    void PickAt(const QPointF& position);
    void Pick(double saturation, double value);

    double m_hue = 0;
    double m_saturation = 0;
    double m_value = 0;
    QImage m_plane;
};

// All hues, red at both ends.
class HueStrip : public QWidget {
    Q_OBJECT

  public:
    explicit HueStrip(QWidget* parent = nullptr);

    void SetHue(double hue);
    QSize sizeHint() const override { return QSize(28, 264); }

  signals:
    void Picked(double hue);

  protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

  private:
    QRect Strip() const { return rect().adjusted(5, 1, -5, -1); }
    void Pick(double hue);

    double m_hue = 0;
};

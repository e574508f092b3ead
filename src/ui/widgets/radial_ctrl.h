#pragma once

#include <QWidget>

// A round dial for a direction. Angles are compass bearings in whole degrees: 0 up, 90 to the right. The
// needle follows the mouse; arrow keys and the wheel turn it by 1°, the page keys by 45°.
class CRadialCtrl : public QWidget {
    Q_OBJECT

  public:
    explicit CRadialCtrl(QWidget* parent = nullptr);

    int GetAngle() const { return m_angle; }
    void SetAngle(int angle);  // tells nobody
    // A box under the dial that shows the angle as a number.
    void ShowValueBox(bool show);

    QSize sizeHint() const override;

  signals:
    void Moved(int angle);     // at every change
    void Finished(int angle);  // once it is final: at the release, after a key, after a turn of the wheel

  protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

  private:
    bool Take(int angle);
    void Turn(int degrees);

    int m_angle = 90;
    int m_wheel = 0;
    bool m_valueBox = false;
    bool m_dragging = false;
};

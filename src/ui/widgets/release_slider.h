#pragma once

#include <QSlider>

// A slider that knows whether the mouse still holds it, so that expensive previews can wait for the release.
// A click sets the value at once, the wheel goes by single steps (with Ctrl or Shift by pages), and a double
// click asks for the neutral value.
class CReleaseSliderCtrl : public QSlider {
    Q_OBJECT

  public:
    explicit CReleaseSliderCtrl(Qt::Orientation orientation = Qt::Horizontal, QWidget* parent = nullptr);

    bool Released() const { return m_released; }

  signals:
    void LetGo();  // the mouse has let go of it
    void NeutralWanted();

  protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;

  private:
    bool m_released = true;
    int m_wheel = 0;
};

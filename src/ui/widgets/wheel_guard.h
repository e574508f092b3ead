#pragma once

#include <QObject>
#include <QPointF>
#include <optional>

// While it exists, the wheel scrolls a page past its controls. It gives the focus to none, and turns only the
// number, slider or dial that has it, unless the scrolling has brought that one under the pointer.
class WheelGuard : public QObject {
  public:
    explicit WheelGuard(QObject* parent);

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

  private:
    std::optional<QPointF> m_scrolledAt;  // on the screen, since the last click
};

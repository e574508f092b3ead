#pragma once

#include <QPushButton>

// A button for what uses something up. A double click presses it once.
class OnceButton : public QPushButton {
  public:
    using QPushButton::QPushButton;

  protected:
    void mouseDoubleClickEvent(QMouseEvent*) override {}
};

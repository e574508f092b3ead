#pragma once

#include <QScrollArea>

// Asks for the room that its page wants, and scrolls when there is less.
class PageArea : public QScrollArea {
  public:
    explicit PageArea(QWidget* page);

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

    // What the scroll bar takes from the page, with its distance.
    static int BarWidth();

  private:
    void KeepDistance(bool fromBar);

    bool m_moving = false;
};

#pragma once

#include <QToolBar>

// A bar for the side of the main window. It can be torn off by its grip; a double click on the bar tears it
// off or puts it back. It has no close box, so it never gets lost.
class CToolBarEx : public QToolBar {
    Q_OBJECT

  public:
    explicit CToolBarEx(const QString& title, QWidget* parent = nullptr);

  protected:
    void mouseDoubleClickEvent(QMouseEvent* event) override;
};

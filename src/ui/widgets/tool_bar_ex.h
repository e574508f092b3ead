#pragma once

#include <QDockWidget>

// A bar that docks at a side of the main window and can be torn off, by dragging its grip or with a double
// click on it. It can't be closed by accident: there is no close box.
class CToolBarEx : public QDockWidget {
    Q_OBJECT

  public:
    explicit CToolBarEx(const QString& title, QWidget* parent = nullptr);
};

#pragma once

#include <QApplication>
#include <QPointer>
#include <QWindow>

// The application object. No want of memory ends the program, wherever it strikes (a panel, a dialog, a
// timer): what was under way is given up, and the user is told to save. A double click belongs to one window:
// when the first click closes a menu, a list or a dialog, or opens one, the second does nothing.
class CVEMOApp : public QApplication {
  public:
    CVEMOApp(int& argc, char** argv);

    bool notify(QObject* receiver, QEvent* event) override;

  private:
    void RememberPress(QWindow* window, const QMouseEvent& press);
    void TellOfMemory();

    // What the last two presses of the mouse were meant for. The toolkit sends the second press of a double
    // click before the double click itself.
    QPointer<QWindow> m_pressed;
    QPointer<QWindow> m_pressedBefore;
    bool m_telling = false;
};

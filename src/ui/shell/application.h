#pragma once

#include <QApplication>

// The application object. No want of memory ends the program, wherever it strikes (a panel, a dialog, a
// timer): what was under way is given up, and the user is told to save.
class CVEMOApp : public QApplication {
  public:
    CVEMOApp(int& argc, char** argv);

    bool notify(QObject* receiver, QEvent* event) override;

  private:
    void TellOfMemory();

    bool m_telling = false;
};

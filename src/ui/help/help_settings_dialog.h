#pragma once

#include <QDialog>

class helpbar;

// Brings the help bar back, with the page that it had or with the table of all keys.
class CHelpCtrlDlg : public QDialog {
  public:
    CHelpCtrlDlg(QWidget* parent, helpbar& bar);

  private:
    void OnShowShortcuts();
    void OnShowLiveHelp();

    helpbar& m_bar;
};

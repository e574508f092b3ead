#pragma once

#include <QWidget>

class CMainFrame;

// Buttons for the commands that selections need most.
class CPropertyLayerSelectionDlg : public QWidget {
    Q_OBJECT

  public:
    explicit CPropertyLayerSelectionDlg(CMainFrame& frame);
};

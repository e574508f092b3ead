#pragma once

#include <QDialog>
#include <QRgb>

class CMainFrame;

// What helps the eye around every picture: grid, rulers and the colour of the workspace.
class CGuidesDlg : public QDialog {
    Q_OBJECT

  public:
    explicit CGuidesDlg(CMainFrame& frame);

    void accept() override;

  private:
    CMainFrame& m_frame;
    bool m_showGrid;
    bool m_showRulers;
    QRgb m_workspace;
};

void AddGuidesCommand(CMainFrame& frame);

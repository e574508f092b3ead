#pragma once

#include <QDialog>

class CMainFrame;
class ColorSwatch;
class QCheckBox;

// What helps the eye around every picture: grid, rulers and the colour of the workspace.
class CGuidesDlg : public QDialog {
    Q_OBJECT

  public:
    explicit CGuidesDlg(CMainFrame& frame);

    void accept() override;

  private:
    CMainFrame& m_frame;
    QCheckBox* m_chkShowGrid;
    QCheckBox* m_chkShowRulers;
    ColorSwatch* m_workspace;
};

void AddGuidesCommand(CMainFrame& frame);

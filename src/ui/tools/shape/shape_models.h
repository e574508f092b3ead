#pragma once

#include <QDialog>

class CMainFrame;
class PictureList;

// The figures that the custom shape tool cuts out, in a window that is open as long as the tool is in use.
class CFreeShapeModelDlg : public QDialog {
    Q_OBJECT

  public:
    explicit CFreeShapeModelDlg(CMainFrame& frame);

    // The picture of the chosen figure; null when it can't be read.
    QImage LoadSelectedModel() const;

  private:
    void FollowTool();

    CMainFrame& m_frame;
    PictureList* m_list;
};

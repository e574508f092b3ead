#pragma once

#include <QWidget>

class CMainFrame;

// The size of the slice that was drawn last, and buttons for the commands of slices.
class CPropertyLayerSliceDlg : public QWidget {
  public:
    explicit CPropertyLayerSliceDlg(CMainFrame& frame);
};

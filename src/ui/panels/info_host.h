#pragma once

#include "ui/widgets/stack_dialog.h"

class CMainFrame;

// The panel of information about the active document: history, values, histogram, navigator and channels.
class CRPropertyAllDlg : public CStackDialog {
    Q_OBJECT

  public:
    enum Page { History, PictureInfo, Histogram, Navigator, Channels };

    explicit CRPropertyAllDlg(CMainFrame& frame);
};

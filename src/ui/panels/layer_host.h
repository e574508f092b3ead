#pragma once

#include "ui/widgets/stack_dialog.h"

class CMainFrame;

// The panel of layers, and whatever pages other files add: selection, slices, text.
class CLayerAllDlg : public CStackDialog {
    Q_OBJECT

  public:
    enum Page { Layers, Selection, Slices, Text };

    explicit CLayerAllDlg(CMainFrame& frame);
};

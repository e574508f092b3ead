#pragma once

#include "ui/widgets/stack_dialog.h"

class CMainFrame;

// The filter panel: five pages, each of which tries its effects on the current layer.
class CRProperty_Filter : public CStackDialog {
  public:
    explicit CRProperty_Filter(CMainFrame& frame);

    enum { Contour, Light, Colour, Clarity, Displace };
};

// The filter panel and the command that shows it.
void AddFilterPanel(CMainFrame& frame);

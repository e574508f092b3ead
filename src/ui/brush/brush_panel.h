#pragma once

#include "core/tools/tool_id.h"
#include "ui/widgets/stack_dialog.h"

class CMainFrame;

// The panel on which the brush of all painting tools is set up. Every change counts at once.
class CRBrushProperty : public CStackDialog {
    Q_OBJECT

  public:
    explicit CRBrushProperty(CMainFrame& frame);

    enum { Shape, Texture, Mix, Element, Color };

  private:
    void ShowPagesFor(ToolId tool);
};

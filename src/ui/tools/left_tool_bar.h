#pragma once

#include <map>

#include "core/tools/tool_id.h"
#include "ui/widgets/tool_bar_ex.h"

class CMainFrame;
class QToolButton;
class QGridLayout;

// The tool box: a button for each group of tools, the two current colours, and the screen modes. It docks on
// the left and can be torn off; the strip on top folds it up.
class CLeftToolBar : public CToolBarEx {
    Q_OBJECT

  public:
    explicit CLeftToolBar(CMainFrame& frame);

  private:
    void AddGroups(QGridLayout* grid);
    void AddColors(QGridLayout* grid);
    void OpenGroup(int group);
    void ShowCurrent(ToolId tool);

    CMainFrame& m_frame;
    QWidget* m_body;
    std::map<int, QToolButton*> m_buttons;  // by group
    std::map<int, ToolId> m_shown;          // the tool whose picture a group's button has
};

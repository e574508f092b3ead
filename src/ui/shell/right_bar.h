#pragma once

#include <QSet>
#include <QToolBar>
#include <vector>

#include "ui/shell/panel_columns.h"

class CMainFrame;
class QDockWidget;

// The buttons of the panels, and the places where the panels dock. Those with a place of their own stand one
// above the other; the others share a column beside them, one in front at a time, so that no number of panels
// makes the window higher. A button brings its panel to the front, and closes it when it is there.
class RightBar : public QToolBar {
  public:
    explicit RightBar(CMainFrame& frame);

    void Add(QDockWidget* dock, const QIcon& icon, bool sharesPlace);
    void Show(QDockWidget* dock);
    bool WasShown(const QDockWidget* dock) const { return m_seen.contains(dock); }

    // Panels come with the first document and go with the last; those that were open come back.
    void ShowPanels(bool shown);

  private:
    struct Panel {
        QDockWidget* dock;
        bool sharesPlace;
        bool open;  // while there are documents
    };

    void Place(QDockWidget* dock, bool sharesPlace);
    void AddButton(QDockWidget* dock, const QIcon& icon);

    CMainFrame& m_frame;
    PanelColumns m_columns;
    std::vector<Panel> m_panels;
    QSet<const QDockWidget*> m_seen;
    bool m_panelsShown = false;
};

#pragma once

#include <QDockWidget>

class CHtmlCtrl;
class CMainFrame;

// Explains what the user points at or has chosen: a page for each command, tool and panel. It is there from
// the start, docks on the right or floats, and comes back through the help settings.
class helpbar : public QDockWidget {
    Q_OBJECT

  public:
    explicit helpbar(CMainFrame& frame);

    void ShowPage(const QString& page);
    QString Page() const;

  protected:
    // The bar of the panels' buttons explains itself when the mouse comes over it.
    bool eventFilter(QObject* watched, QEvent* event) override;

  private:
    void MakeRoom(CMainFrame& frame);

    CHtmlCtrl* m_wndHtml;
    bool m_besidePanels = false;
};

void AddHelp(CMainFrame& frame);

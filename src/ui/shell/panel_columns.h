#pragma once

#include <QObject>
#include <QSet>
#include <QTimer>

class QDockWidget;
class QMainWindow;

// The widths of the two columns of panels at the right. The toolkit gives the room of a column that goes to
// its neighbour; here each column keeps its width until the user drags its edge, and the picture gets the
// rest.
class PanelColumns : public QObject {
  public:
    explicit PanelColumns(QMainWindow& window);

    // Every panel that does not share its place, added or not, counts for the outer column.
    void Add(QDockWidget* dock, bool sharesPlace);
    // After panels were shown or hidden.
    void Fit();

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

  private:
    struct Column {
        bool isShared;
        int width;
    };

    QList<QDockWidget*> PanelsOf(const Column& column) const;
    QDockWidget* OpenPanelOf(const Column& column) const;  // null when there is none
    void Settle();

    QMainWindow& m_window;
    Column m_columns[2] = {{true, 340}, {false, 290}};
    QSet<const QDockWidget*> m_shared;
    bool m_edgeDragged = false;
    QTimer m_settle;
};

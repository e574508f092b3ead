/*
 * Holds two columns of docked panels at stored widths. Add puts a filter on each dock, and Fit
 * asks the window for the stored widths when a panel is toggled. A press on a separator marks a
 * drag, and a release or resize starts a timer whose Settle either stores the dragged widths or
 * calls Fit to restore the old ones.
 */
#include "ui/shell/panel_columns.h"

#include <QDockWidget>
#include <QGuiApplication>
#include <QMainWindow>
#include <QMouseEvent>
#include <algorithm>
#include <utility>

PanelColumns::PanelColumns(QMainWindow& window) : m_window(window) {
    window.installEventFilter(this);
    // With a zero interval, a burst of resize events restarts the timer and ends in one Settle,
    // run from the event loop.
    m_settle.setSingleShot(true);
    connect(&m_settle, &QTimer::timeout, this, &PanelColumns::Settle);
}

void PanelColumns::Add(QDockWidget* dock, bool sharesPlace) {
    if (sharesPlace) m_shared.insert(dock);
    dock->setAllowedAreas(Qt::LeftDockWidgetArea |
                          Qt::RightDockWidgetArea);  // above, it would crush the picture
    dock->installEventFilter(this);
    connect(dock->toggleViewAction(), &QAction::toggled, this, &PanelColumns::Fit);
}

QList<QDockWidget*> PanelColumns::PanelsOf(const Column& column) const {
    auto docks = m_window.findChildren<QDockWidget*>(Qt::FindDirectChildrenOnly);
    // Floating panels and those moved to the left have no say in a column's width.
    docks.removeIf([&](QDockWidget* dock) {
        return m_shared.contains(dock) != column.isShared || dock->isFloating() ||
               m_window.dockWidgetArea(dock) != Qt::RightDockWidgetArea;
    });
    return docks;
}

QDockWidget* PanelColumns::OpenPanelOf(const Column& column) const {
    for (QDockWidget* dock : PanelsOf(column))
        if (!dock->isHidden()) return dock;
    return nullptr;
}

void PanelColumns::Fit() {
    for (const Column& column : m_columns) {
        // Wide enough for each of its panels, or it would take what it lacks from its neighbour.
        int width = column.width;
        // Closed panels count too. With 340 stored and a minimum of 360, 360 is asked for, while
        // the stored width stays 340.
        for (const QDockWidget* dock : PanelsOf(column)) width = std::max(width, dock->minimumWidth());
        if (QDockWidget* open = OpenPanelOf(column)) m_window.resizeDocks({open}, {width}, Qt::Horizontal);
    }
}

void PanelColumns::Settle() {
    // An edge or a panel is still in the user's hand.
    if (QGuiApplication::mouseButtons() & Qt::LeftButton) return;
    // The flag is cleared as it is read, so one drag is stored once.
    if (!std::exchange(m_edgeDragged, false)) return Fit();
    for (Column& column : m_columns)
        if (const QDockWidget* dock = OpenPanelOf(column)) column.width = dock->width();
}

bool PanelColumns::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() == QEvent::MouseButtonPress && watched == &m_window)
        m_edgeDragged = m_window.isSeparator(static_cast<QMouseEvent*>(event)->position().toPoint());
    if (event->type() == QEvent::MouseButtonRelease || event->type() == QEvent::Resize) m_settle.start(0);
    return false;
}

/*
 * Docks the panels at the right, gives each a button, and hides or restores them together. Add
 * places the dock, connects its button, records it in m_panels and passes it to PanelColumns,
 * which looks after the widths. Buttons follow the docks' visibility signals, so a panel closed by
 * its own means also loses its tick.
 */
#include "ui/shell/right_bar.h"

#include <QDockWidget>
#include <algorithm>

#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct ButtonRow {
    QString panel;
    QString tip;
    QString helpPage;
    double memoryFactor = 2.2;
};

// Looks the panel up by object name, which must therefore be set before Add. An unknown name gets
// the window title as its tip, an empty help page and the factor 2.2.
ButtonRow RowOf(const QDockWidget& dock) {
    static const ButtonRow rows[] = {
        {u"InfoPanel"_s, u"信息类包括：历史记录，信息，直方图，导航器，通道"_s, u"右工具栏-信息类调板"_s},
        {u"LayerPanel"_s, u"图层类包括：图层类：图层，切片，选择，路径，文字，段落"_s,
         u"右工具栏-图层类调板"_s},
        {u"BrushPanel"_s, u"画笔预设类包括：画笔预设，印章预设，仿制源，模糊等工具预设"_s,
         u"右工具栏-画笔类调板"_s},
        {u"ShapePanel"_s, u"形状类包括：各种形状，钢笔"_s, u"右工具栏-形状类调板"_s},
        {u"FilterPanel"_s, u"滤镜是可以组合的，哪怕仅仅是调整透明度也可能就有了不同的滤镜效果"_s,
         u"滤镜-滤镜"_s, 3.2},
        {u"ImitationPanel"_s, u"仿图：模仿另一图像的颜色和光"_s, u"滤镜-仿图"_s}};
    const auto row = std::ranges::find(rows, dock.objectName(), &ButtonRow::panel);
    return row == std::end(rows) ? ButtonRow{.tip = dock.windowTitle()} : *row;
}

}  // namespace

RightBar::RightBar(CMainFrame& frame) : QToolBar(u"右侧工具栏"_s, &frame), m_frame(frame), m_columns(frame) {
    setObjectName(u"RightBar"_s);
}

void RightBar::Add(QDockWidget* dock, const QIcon& icon, bool sharesPlace) {
    // Comes before the panel is recorded, because Place takes m_panels to be the earlier ones.
    Place(dock, sharesPlace);
    AddButton(dock, icon);
    connect(dock, &QDockWidget::topLevelChanged, dock, [dock](bool isFloating) {
        if (!isFloating) dock->raise();
    });
    dock->setVisible(!sharesPlace && m_panelsShown);
    m_panels.push_back({dock, sharesPlace, !sharesPlace});
    m_columns.Add(dock, sharesPlace);
}

void RightBar::Place(QDockWidget* dock, bool sharesPlace) {
    const auto shared = std::ranges::find(m_panels, true, &Panel::sharesPlace);
    m_frame.addDockWidget(Qt::RightDockWidgetArea, dock);
    if (!sharesPlace) return;
    if (shared != m_panels.end()) return m_frame.tabifyDockWidget(shared->dock, dock);
    // The shared column lies next to the picture, so that the other one stays where it is when it opens.
    QDockWidget* before = dock;
    // Runs for the first shared panel only. With A and B docked and S new, S gets A at its side,
    // then B goes below A.
    for (const Panel& own : m_panels) m_frame.removeDockWidget(own.dock);
    for (const Panel& own : m_panels) {
        m_frame.splitDockWidget(before, own.dock, before == dock ? Qt::Horizontal : Qt::Vertical);
        // removeDockWidget has hidden the dock, so it must be shown again.
        own.dock->setVisible(m_panelsShown);
        before = own.dock;
    }
}

void RightBar::AddButton(QDockWidget* dock, const QIcon& icon) {
    const ButtonRow row = RowOf(*dock);
    QAction* button = addAction(icon, dock->windowTitle());
    button->setToolTip(row.tip);
    button->setCheckable(true);
    // A panel that is covered by another counts as not visible here.
    connect(dock, &QDockWidget::visibilityChanged, button, &QAction::setChecked);
    connect(button, &QAction::hovered, this, [this, row] { m_frame.ShowHelp(row.helpPage); });
    // The click has already flipped the tick. A covered panel's button is unticked, so a click on
    // it arrives as wanted and raises the panel.
    connect(button, &QAction::triggered, this, [this, dock, button, row](bool wanted) {
        if (!wanted) {
            dock->close();
        } else if (m_frame.HasMemoryFor(row.memoryFactor)) {
            Show(dock);
            m_frame.ShowHelp(row.helpPage);
        } else {
            // Takes back the tick that the click set, since no visibility signal will follow.
            button->setChecked(false);
        }
    });
}

void RightBar::Show(QDockWidget* dock) {
    m_seen.insert(dock);
    dock->show();
    dock->raise();
    m_columns.Fit();
}

void RightBar::ShowPanels(bool shown) {
    m_panelsShown = shown;
    for (Panel& panel : m_panels) {
        // A panel behind another tab is not hidden and counts as open. Call this with false only
        // while the panels are shown: a second such call in a row would record them all as closed.
        if (!shown) panel.open = !panel.dock->isHidden();
        panel.dock->setVisible(shown && panel.open);
    }
    m_columns.Fit();
}

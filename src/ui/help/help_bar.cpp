#include "ui/help/help_bar.h"

#include <QEvent>
#include <QToolBar>
#include <QVBoxLayout>

#include "ui/canvas/tool_settings.h"
#include "ui/help/help_settings_dialog.h"
#include "ui/help/html_ctrl.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/tool_table.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Panels whose button on the right bar explains the whole class.
struct PanelPage {
    QString panel;
    QString page;
};
const PanelPage kPanelPages[] = {
    {u"InfoPanel"_s, u"右工具栏-信息类调板"_s},  {u"LayerPanel"_s, u"右工具栏-图层类调板"_s},
    {u"BrushPanel"_s, u"右工具栏-画笔类调板"_s}, {u"ShapePanel"_s, u"右工具栏-形状类调板"_s},
    {u"FilterPanel"_s, u"滤镜-滤镜"_s},
};

}  // namespace

helpbar::helpbar(CMainFrame& frame) : QDockWidget(u"帮助"_s, &frame), m_wndHtml(new CHtmlCtrl(this)) {
    setObjectName(u"HelpBar"_s);
    setAllowedAreas(Qt::RightDockWidgetArea);
    auto* body = new QWidget(this);
    auto* rows = new QVBoxLayout(body);
    rows->addWidget(m_wndHtml);
    setWidget(body);
    connect(m_wndHtml, &CHtmlCtrl::AppCommand, this, [this](const QString& command) {
        if (command.compare(u"ok", Qt::CaseInsensitive) == 0) close();
    });
    // Alone it fills the side of the window; it makes room for the panels that come with the first picture.
    connect(&frame, &CMainFrame::ActiveDocumentChanged, this, [this, &frame](const CVEMODoc* document) {
        if (document && !m_besidePanels) frame.resizeDocks({this}, {frame.height() * 3 / 10}, Qt::Vertical);
        m_besidePanels = document != nullptr;
    });
    ShowPage(u"帮助首页"_s);
}

void helpbar::ShowPage(const QString& page) {
    m_wndHtml->Navigate(page);
}

QString helpbar::Page() const {
    return m_wndHtml->Page();
}

bool helpbar::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() == QEvent::Enter) ShowPage(u"右工具栏-右工具栏"_s);
    return QDockWidget::eventFilter(watched, event);
}

void AddHelp(CMainFrame& frame) {
    auto* bar = new helpbar(frame);
    frame.addDockWidget(Qt::RightDockWidgetArea, bar);
    // There is no room for another panel below the usual ones: the brush comes up in front of the help.
    if (QDockWidget* brush = frame.Panel(u"BrushPanel"_s)) frame.tabifyDockWidget(bar, brush);
    QObject::connect(&frame, &CMainFrame::HelpWanted, bar, &helpbar::ShowPage);
    QObject::connect(&frame.Commands(), &CommandTable::Pointed, bar, &helpbar::ShowPage);
    QObject::connect(&frame.Tools(), &ToolSettings::ToolChanged, bar,
                     [bar](ToolId tool) { bar->ShowPage(ToolRowOf(tool).helpPage); });
    for (const PanelPage& row : kPanelPages)
        if (const QDockWidget* panel = frame.Panel(row.panel))
            QObject::connect(panel->toggleViewAction(), &QAction::hovered, bar,
                             [bar, row] { bar->ShowPage(row.page); });

    if (auto* buttons = frame.findChild<QToolBar*>(u"RightBar"_s)) buttons->installEventFilter(bar);

    frame.Commands().Handle(
        kHelpSettings, [bar](const CommandContext& context) { CHelpCtrlDlg(&context.frame, *bar).exec(); });
}

/*
 * Shows help pages in a dock on the right and keeps them in step with what the user does. AddHelp
 * connects the frame, the command table and the tools to ShowPage, which passes the page name on
 * to the HTML view. When a first document becomes active, the bar gives up space to the info and
 * layer panels.
 */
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

helpbar::helpbar(CMainFrame& frame) : QDockWidget(u"帮助"_s, &frame), m_wndHtml(new CHtmlCtrl(this)) {
    setObjectName(u"HelpBar"_s);
    setAllowedAreas(Qt::RightDockWidgetArea);
    auto* body = new QWidget(this);
    auto* rows = new QVBoxLayout(body);
    rows->addWidget(m_wndHtml);
    setWidget(body);
    connect(m_wndHtml, &CHtmlCtrl::AppCommand, this, [this](const QString& command) {
        // A page can close the bar through a link such as app:ok.
        if (command.compare(u"ok", Qt::CaseInsensitive) == 0) close();
    });
    connect(this, &QDockWidget::topLevelChanged, this, [this](bool isFloating) {
        // Back in the dock it may share its place with other panels as tabs, and so has to come to
        // the front.
        if (!isFloating) raise();
    });
    // Alone it fills the side of the window; it makes room for the panels that come with the first picture.
    connect(&frame, &CMainFrame::ActiveDocumentChanged, this, [this, &frame](const CVEMODoc* document) {
        // Runs on the step from no document to one. Switching between open documents leaves the
        // sizes alone, but after the last is closed the next one arranges them again.
        if (document && !m_besidePanels) MakeRoom(frame);
        m_besidePanels = document != nullptr;
    });
    ShowPage(u"帮助首页"_s);
}

// In a low window there is room for two panels only, and the help goes behind the upper one.
void helpbar::MakeRoom(CMainFrame& frame) {
    constexpr int kHighEnough = 880;
    QDockWidget *info = frame.Panel(u"InfoPanel"_s), *layers = frame.Panel(u"LayerPanel"_s);
    // With either of the two floating, there is no shared column to divide.
    if (isFloating() || info->isFloating()) return;
    const int height = frame.height();
    // A height of 1000 gives 400, 400 and 200.
    if (height >= kHighEnough)
        return frame.resizeDocks({info, layers, this}, {height * 4 / 10, height * 4 / 10, height / 5},
                                 Qt::Vertical);
    // The help becomes a tab with the info panel, which is raised to lie in front. A height of 800
    // then gives 400 to each of the two places.
    frame.tabifyDockWidget(info, this);
    info->raise();
    frame.resizeDocks({info, layers}, {height / 2, height / 2}, Qt::Vertical);
}

void helpbar::ShowPage(const QString& page) {
    m_wndHtml->Navigate(page);
}

QString helpbar::Page() const {
    return m_wndHtml->Page();
}

bool helpbar::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() == QEvent::Enter) ShowPage(u"右工具栏-右工具栏"_s);
    // The event is watched and not consumed, so the button bar still gets it.
    return QDockWidget::eventFilter(watched, event);
}

void AddHelp(CMainFrame& frame) {
    auto* bar = new helpbar(frame);
    // The layer panel must have been added to the frame before this.
    frame.splitDockWidget(frame.Panel(u"LayerPanel"_s), bar, Qt::Vertical);
    QObject::connect(&frame, &CMainFrame::HelpWanted, bar, &helpbar::ShowPage);
    QObject::connect(&frame.Commands(), &CommandTable::Pointed, bar, &helpbar::ShowPage);
    QObject::connect(&frame.Tools(), &ToolSettings::ToolChanged, bar,
                     [bar](ToolId tool) { bar->ShowPage(ToolRowOf(tool).helpPage); });
    // Looked up once, so the tool bar has to exist by now; without it this help is left out.
    if (auto* buttons = frame.findChild<QToolBar*>(u"RightBar"_s)) buttons->installEventFilter(bar);

    frame.Commands().Handle(
        kHelpSettings, [bar](const CommandContext& context) { CHelpCtrlDlg(&context.frame, *bar).exec(); });
}

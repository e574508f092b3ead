#include "ui/shell/main_frame.h"

#include <QApplication>
#include <QCloseEvent>
#include <QDockWidget>
#include <QFileInfo>
#include <QLabel>
#include <QMenuBar>
#include <QMessageBox>
#include <QMimeData>
#include <QStatusBar>
#include <QTabWidget>
#include <QToolBar>

#include "core/base/memory.h"
#include "core/image/load_picture.h"
#include "ui/shell/busy.h"
#include "ui/shell/child_frame.h"
#include "ui/shell/save_query_dialog.h"
#include "ui/shell/view.h"

using namespace Qt::Literals::StringLiterals;

namespace {
CMainFrame* s_frame = nullptr;
}

CMainFrame* GetMainFrame() { return s_frame; }

CMainFrame::CMainFrame() : m_commands(new CommandTable(*this)), m_tabs(new QTabWidget(this)), m_rightBar(nullptr) {
    s_frame = this;
    setWindowTitle(u"Vemo"_s);
    resize(1400, 900);
    setAcceptDrops(true);
    setDockOptions(QMainWindow::AnimatedDocks | QMainWindow::AllowTabbedDocks | QMainWindow::AllowNestedDocks);
    setCorner(Qt::TopRightCorner, Qt::RightDockWidgetArea);
    setCorner(Qt::BottomRightCorner, Qt::RightDockWidgetArea);
    setCorner(Qt::TopLeftCorner, Qt::LeftDockWidgetArea);
    setCorner(Qt::BottomLeftCorner, Qt::LeftDockWidgetArea);

    m_tabs->setDocumentMode(true);
    m_tabs->setTabsClosable(true);
    m_tabs->setMovable(true);
    m_tabs->setElideMode(Qt::ElideMiddle);
    setCentralWidget(m_tabs);
    connect(m_tabs, &QTabWidget::currentChanged, this, &CMainFrame::OnActiveChanged);
    connect(m_tabs, &QTabWidget::tabCloseRequested, this, [this](int index) {
        CloseDocument(static_cast<CChildFrame*>(m_tabs->widget(index))->Document());
    });

    m_rightBar = new QToolBar(u"右侧工具栏"_s, this);
    m_rightBar->setObjectName(u"RightBar"_s);
    AddBar(Qt::RightToolBarArea, m_rightBar);

    BuildMenus();
    statusBar()->hide();
    connect(&m_tools, &ToolSettings::ToolChanged, this, [this](ToolId tool) {
        if (CVEMOView* view = ActiveView(); view && m_makeTool) view->SetTool(m_makeTool(tool, *view));
    });
    m_tools.options.brush.tipPath.clear();
    colors = DefaultColorSettings();
}

CMainFrame::~CMainFrame() {
    // Documents go before the bars and panels that listen to them.
    while (m_tabs->count() > 0) delete m_tabs->widget(0);
    if (s_frame == this) s_frame = nullptr;
}

void CMainFrame::BuildMenus() {
    for (const MenuPlace& place : MenuBarPlaces()) m_commands->FillMenu(menuBar()->addMenu(place.title), place.places);
    for (QMenu* menu : menuBar()->findChildren<QMenu*>())
        if (menu->title() == u"最近打开文件"_s) m_recentMenu = menu;
}

CVEMOView* CMainFrame::AddDocument(std::unique_ptr<CVEMODoc> document) {
    auto* frame = new CChildFrame(*this, std::move(document));
    CVEMODoc* added = frame->Document();
    connect(added, &CVEMODoc::SelectionChanged, m_commands, &CommandTable::Refresh);
    ShowBars(true);
    const int index = m_tabs->addTab(frame, added->Title());
    m_tabs->setTabToolTip(index, added->Path().isEmpty() ? added->Title() : added->Path());
    m_tabs->setCurrentIndex(index);
    frame->View()->setFocus();
    // A picture that is larger than the window begins wholly visible.
    const QSize window = frame->View()->viewport()->size();
    const QSize picture = added->Layer(0).picture.size();
    if (picture.width() > window.width() || picture.height() > window.height()) frame->View()->OnZoomFitScreen();
    return frame->View();
}

const std::vector<CVEMODoc*> CMainFrame::Documents() const {
    std::vector<CVEMODoc*> documents;
    for (int i = 0; i < m_tabs->count(); ++i)
        documents.push_back(static_cast<CChildFrame*>(m_tabs->widget(i))->Document());
    return documents;
}

CChildFrame* CMainFrame::FrameOf(const CVEMODoc* document) const {
    for (int i = 0; i < m_tabs->count(); ++i)
        if (auto* frame = static_cast<CChildFrame*>(m_tabs->widget(i)); frame->Document() == document) return frame;
    return nullptr;
}

CVEMODoc* CMainFrame::ActiveDocument() const {
    const auto* frame = static_cast<CChildFrame*>(m_tabs->currentWidget());
    return frame ? frame->Document() : nullptr;
}

CVEMOView* CMainFrame::ActiveView() const {
    const auto* frame = static_cast<CChildFrame*>(m_tabs->currentWidget());
    return frame ? frame->View() : nullptr;
}

void CMainFrame::Activate(CVEMODoc* document) {
    if (CChildFrame* frame = FrameOf(document)) m_tabs->setCurrentWidget(frame);
}

void CMainFrame::OnActiveChanged() {
    CVEMODoc* document = ActiveDocument();
    if (CVEMOView* view = ActiveView(); view && m_makeTool) view->SetTool(m_makeTool(m_tools.Current(), *view));
    setWindowTitle(document ? u"%1 - Vemo"_s.arg(document->Title()) : u"Vemo"_s);
    m_commands->Refresh();
    emit ActiveDocumentChanged(document);
    if (!document) ShowBars(false);
}

void CMainFrame::SetToolFactory(ToolFactory factory) {
    m_makeTool = std::move(factory);
    OnActiveChanged();
}

bool CMainFrame::OpenPicture(const QString& path) {
    const BusyCursor busy;
    auto loaded = LoadPicture(path);
    if (loaded && (loaded->picture.width() < 2 || loaded->picture.height() < 2))
        loaded = Status::Failed(u"图像的长和宽不能小于2像素"_s);
    if (!loaded) {
        Tell(u"文件已经损坏或内存不足，创建失败"_s + u"\n\n"_s + loaded.Reason());
        return false;
    }
    auto document = std::make_unique<CVEMODoc>(loaded->picture, QFileInfo(path).fileName(),
                                               loaded->isCmyk ? ColorMode::Cmyk : ColorMode::Rgb);
    document->SetPath(path);
    document->iccProfile = loaded->iccProfile;
    AddDocument(std::move(document));
    emit PictureOpened(path);
    return true;
}

CMainFrame::SaveResult CMainFrame::Save(CVEMODoc& document) {
    if (CChildFrame* frame = FrameOf(&document)) frame->View()->CancelTool();
    document.PutBackPreviews();
    return m_saver ? m_saver(document) : SaveResult::Failed;
}

bool CMainFrame::CloseDocument(CVEMODoc* document) {
    Activate(document);
    switch (CSaveQueryDlg(this, document->Title()).Ask()) {
        case CSaveQueryDlg::KeepOpen:
            return false;
        case CSaveQueryDlg::SaveFirst:
            if (Save(*document) != SaveResult::Saved) return false;
            break;
        case CSaveQueryDlg::CloseUnsaved:
            break;
    }
    return CloseWithoutAsking(document);
}

bool CMainFrame::CloseWithoutAsking(CVEMODoc* document) {
    CChildFrame* frame = FrameOf(document);
    if (!frame) return false;
    frame->View()->CancelTool();
    emit DocumentAboutToClose(document);
    m_tabs->removeTab(m_tabs->indexOf(frame));
    delete frame;
    return true;
}

void CMainFrame::closeEvent(QCloseEvent* event) {
    while (CVEMODoc* document = ActiveDocument())
        if (!CloseDocument(document)) {
            event->ignore();
            return;
        }
    QMainWindow::closeEvent(event);
}

void CMainFrame::AddBar(Qt::ToolBarArea area, QToolBar* bar) {
    addToolBar(area, bar);
    bar->setVisible(m_barsShown);
    m_bars.push_back(bar);
}

void CMainFrame::ShowBars(bool shown) {
    if (shown == m_barsShown) return;
    m_barsShown = shown;
    for (QToolBar* bar : m_bars) bar->setVisible(shown);
    for (auto& [dock, seen] : m_panels) {
        if (!shown) seen = dock->toggleViewAction()->isChecked();
        dock->setVisible(shown && seen);
    }
}

QDockWidget* CMainFrame::AddPanel(const QString& name, const QString& title, const QIcon& icon, QWidget* panel,
                                  bool shown) {
    auto* dock = new QDockWidget(title, this);
    dock->setObjectName(name);
    dock->setWidget(panel);
    addDockWidget(Qt::RightDockWidgetArea, dock);
    QAction* toggle = dock->toggleViewAction();
    toggle->setIcon(icon);
    toggle->setToolTip(title);
    m_rightBar->addAction(toggle);
    dock->setVisible(shown && m_barsShown);
    m_panels.emplace_back(dock, shown);
    return dock;
}

QDockWidget* CMainFrame::Panel(const QString& name) const { return findChild<QDockWidget*>(name); }

void CMainFrame::ShowPanel(const QString& name) {
    if (QDockWidget* dock = Panel(name)) {
        dock->show();
        dock->raise();
    }
}

bool CMainFrame::IsMemoryExhausted(double factor) const {
    qint64 bytes = 0;
    for (const CVEMODoc* document : Documents()) bytes += document->PictureBytes();
    const uint64_t available = AvailableMemory();
    return available > 0 && available / factor < static_cast<double>(bytes);
}

void CMainFrame::Tell(const QString& text) { QMessageBox::information(this, u"Vemo"_s, text); }

void CMainFrame::SetDisplay(bool grid, bool rulers, QRgb workspace) {
    m_showGrid = grid;
    m_showRulers = rulers;
    m_workspace = workspace;
    emit DisplayChanged();
    for (CVEMODoc* document : Documents()) document->TellPictureChanged();
}

void CMainFrame::dragEnterEvent(QDragEnterEvent* event) {
    if (event->mimeData()->hasUrls()) event->acceptProposedAction();
}

void CMainFrame::dropEvent(QDropEvent* event) {
    for (const QUrl& url : event->mimeData()->urls())
        if (url.isLocalFile()) OpenPicture(url.toLocalFile());
}

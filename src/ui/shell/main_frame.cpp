/*
 * The main window owns the tabs, bars, panels and command table, and carries documents from
 * opening to closing. A picture is loaded, wrapped in a document and added as a tab; each change
 * of tab runs through OnActiveChanged, which renews tool, title and commands and tells the panels
 * by signal. Closing first asks through MayClose and then removes through CloseWithoutAsking, so
 * that several documents can all be asked about before one goes. The memory checks and Tell serve
 * commands elsewhere.
 */
#include "ui/shell/main_frame.h"

#include <QApplication>
#include <QCloseEvent>
#include <QDockWidget>
#include <QFileInfo>
#include <QLabel>
#include <QMenuBar>
#include <QMessageBox>
#include <QMimeData>
#include <QPushButton>
#include <QScreen>
#include <QStatusBar>
#include <QTabBar>
#include <QTimer>
#include <QToolBar>
#include <algorithm>

#include "core/base/memory.h"
#include "core/document/preview_session.h"
#include "core/file/load_picture.h"
#include "core/picture/picture_memory.h"
#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"
#include "ui/look/style.h"
#include "ui/shell/child_frame.h"
#include "ui/shell/document_tabs.h"
#include "ui/shell/key_guard.h"
#include "ui/shell/lock_keys.h"
#include "ui/shell/loose_objects.h"
#include "ui/shell/right_bar.h"
#include "ui/shell/save_query_dialog.h"
#include "ui/widgets/busy.h"
#include "ui/widgets/finish_entry.h"
#include "ui/widgets/long_work.h"
#include "ui/widgets/progress_dialog.h"
#include "ui/widgets/stack_dialog.h"
#include "ui/widgets/wheel_guard.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Set by the constructor and cleared by the destructor, so it is null before and after the
// window's life.
CMainFrame* s_frame = nullptr;

bool OpensMenu(const QObject* control) {
    const auto* button = qobject_cast<const QPushButton*>(control);
    return button ? button->menu() != nullptr : qobject_cast<const QMenuBar*>(control) != nullptr;
}

}  // namespace

CMainFrame* GetMainFrame() {
    return s_frame;
}

CMainFrame& FrameOf(const CVEMOView& view) {
    // The cast is unchecked: it holds only for a view whose host is a CMainFrame.
    return static_cast<CMainFrame&>(view.Host());
}

CMainFrame::CMainFrame()
    : m_tools(std::make_unique<ToolSettings>()),
      m_commands(new CommandTable(*this)),
      m_tabs(new DocumentTabs(*this)),
      m_rightBar(new RightBar(*this)) {
    s_frame = this;
    setWindowTitle(u"Vemo"_s);
    // The smaller value counts for each side: where 1366×768 is available, 90 percent gives
    // 1229×691, and the window takes that instead of 1400×900.
    resize(QSize(1400, 900).boundedTo(0.9 * screen()->availableSize()));  // when it is no longer maximised
    setAcceptDrops(true);
    // Of several filters on one object, the one installed last runs first. KeyGuard therefore sees
    // events before this window does, and what it swallows never arrives here.
    qApp->installEventFilter(this);
    new KeyGuard(*this);
    new WheelGuard(this);
    setDockOptions(QMainWindow::AnimatedDocks | QMainWindow::AllowTabbedDocks |
                   QMainWindow::AllowNestedDocks);
    // With all four corners given to the sides, the left and right dock areas take the full height
    // and the top and bottom ones lie between them.
    setCorner(Qt::TopRightCorner, Qt::RightDockWidgetArea);
    setCorner(Qt::BottomRightCorner, Qt::RightDockWidgetArea);
    setCorner(Qt::TopLeftCorner, Qt::LeftDockWidgetArea);
    setCorner(Qt::BottomLeftCorner, Qt::LeftDockWidgetArea);

    setCentralWidget(m_tabs);
    connect(m_tabs, &QTabWidget::currentChanged, this, &CMainFrame::OnActiveChanged);
    connect(m_tabs, &QTabWidget::tabCloseRequested, this,
            [this](int index) { CloseDocument(m_tabs->Page(index)->Document()); });

    AddBar(Qt::RightToolBarArea, m_rightBar);

    BuildMenus();
    statusBar()->hide();
    ShowLockKeys(*statusBar());
    connect(m_tools.get(), &ToolSettings::ToolChanged, this, [this](ToolId tool) {
        // Until SetToolFactory has been called there is nothing to make a tool with, and without a
        // document no view to give it to.
        if (CVEMOView* view = ActiveView(); view && m_makeTool) view->SetTool(m_makeTool(tool, *view));
    });
    colors = DefaultColorSettings();
    const auto tell = [this](const QString& reason) {
        Tell(u"历史记录无法写到磁盘，只能留在内存中，请尽快保存图像\n\n"_s + reason);
    };
    // Not inside the step that is being recorded.
    connect(&PictureStore::OfThisProcess(), &PictureStore::WriteFailed, this, tell, Qt::QueuedConnection);
}

// Deleting a page also takes it out of the tab widget, so Page(0) is the next one each time and
// null at the end.
CMainFrame::~CMainFrame() {
    // Documents go before the bars and panels that listen to them.
    while (CChildFrame* frame = m_tabs->Page(0)) delete frame;
    delete m_rightBar;  // it would arrange the panels of a window that is half gone
    if (s_frame == this) s_frame = nullptr;
}

void CMainFrame::BuildMenus() {
    for (const MenuPlace& place : MenuBarPlaces())
        m_commands->FillMenu(menuBar()->addMenu(place.title), place.places);
    // Found by its title, which must match the one in the menu table exactly; otherwise
    // m_recentMenu is not set here.
    for (QMenu* menu : menuBar()->findChildren<QMenu*>())
        if (menu->title() == u"最近打开文件"_s) m_recentMenu = menu;
}

CVEMOView* CMainFrame::AddDocument(std::unique_ptr<CVEMODoc> document) {
    // Comes first, while the former picture is still in front.
    FinishEntry();
    KeepSpareImages(true);
    auto* frame = new CChildFrame(*this, std::move(document));
    // The frame has taken over the document and the parameter is empty now, so the pointer is
    // fetched from the frame.
    CVEMODoc* added = frame->Document();
    for (const auto change : {&CVEMODoc::SelectionChanged, &CVEMODoc::HistoryChanged,
                              &CVEMODoc::CurrentLayerChanged, &CVEMODoc::LayersChanged})
        connect(added, change, m_commands, &CommandTable::Refresh);
    // With the first picture all panels come at once, until the help makes room: a low window would grow for
    // them.
    layout()->setSizeConstraint(QLayout::SetNoConstraint);
    ShowBars(true);
    // Turning to the page raises currentChanged, so OnActiveChanged has run, and has given the
    // view its tool if there is a factory, before the view gets the focus.
    m_tabs->Add(frame);
    layout()->setSizeConstraint(QLayout::SetDefaultConstraint);
    frame->View()->setFocus();
    frame->View()->BeginWhole();
    return frame->View();
}

std::vector<CVEMODoc*> CMainFrame::Documents() const {
    std::vector<CVEMODoc*> documents;
    for (int i = 0; i < m_tabs->count(); ++i) documents.push_back(m_tabs->Page(i)->Document());
    return documents;
}

CVEMODoc* CMainFrame::ActiveDocument() const {
    const CChildFrame* frame = m_tabs->Current();
    return frame ? frame->Document() : nullptr;
}

CVEMOView* CMainFrame::ActiveView() const {
    const CChildFrame* frame = m_tabs->Current();
    return frame ? frame->View() : nullptr;
}

void CMainFrame::Activate(CVEMODoc* document) {
    FinishEntry();
    if (CChildFrame* frame = m_tabs->PageOf(document)) m_tabs->setCurrentWidget(frame);
}

// Also runs when the last tab goes. Document and view are null then, the signal carries null, and
// the bars are hidden only after it has been sent.
void CMainFrame::OnActiveChanged() {
    CVEMODoc* document = ActiveDocument();
    if (CVEMOView* view = ActiveView(); view && m_makeTool)
        view->SetTool(m_makeTool(m_tools->Current(), *view));
    ShowTitle();
    m_commands->Refresh();
    emit ActiveDocumentChanged(document);
    if (!document) ShowBars(false);
}

void CMainFrame::ShowTitle() {
    const CVEMODoc* document = ActiveDocument();
    setWindowTitle(document ? u"%1 - Vemo"_s.arg(document->Title()) : u"Vemo"_s);
}

void CMainFrame::SetToolFactory(ToolFactory factory) {
    m_makeTool = std::move(factory);
    // Documents may already be open, and their front view has had no tool from this factory yet.
    OnActiveChanged();
}

bool CMainFrame::OpenPicture(const QString& path) {
    // Sent before loading, so a file that then fails to open counts as used too.
    emit FileUsed(path);
    QString notice;
    Result<LoadedPicture> loaded = Status();
    // Writes to local variables by reference, so it must have ended when RunLong returns.
    const auto load = [&] { loaded = LoadPictureInColors(path, colors, notice); };
    // Two failures are kept apart: this one is of the long run itself, while a file that could not
    // be read is reported below from loaded.
    if (!Succeeded(RunLong(this, load, u"正在打开…"_s))) return false;
    // A picture of 1×500 is turned into a failure here and reported by the next branch like a
    // broken file.
    if (loaded && (loaded->picture.width() < 2 || loaded->picture.height() < 2))
        loaded = Status::Failed(u"图像的长和宽不能小于2像素"_s);
    if (!loaded) {
        Tell(u"文件已经损坏或内存不足，创建失败"_s + u"\n\n"_s + loaded.Reason());
        return false;
    }
    // Grey needs both a shallow format and grey pixels: a 24-bit picture with nothing but greys
    // stays Rgb. Cmyk goes before either.
    const bool isGray = loaded->bitsPerPixel <= 16 && loaded->picture.allGray();
    const ColorMode mode = loaded->isCmyk ? ColorMode::Cmyk : isGray ? ColorMode::Gray : ColorMode::Rgb;
    auto document = std::make_unique<CVEMODoc>(loaded->picture, QFileInfo(path).fileName(), mode);
    document->SetPath(path);
    document->iccProfile = loaded->iccProfile;
    AddDocument(std::move(document));
    if (!notice.isEmpty()) Tell(notice);
    return true;
}

SaveResult CMainFrame::Save(CVEMODoc& document) {
    // An outline that waits for its next point is there afterwards.
    if (const CChildFrame* frame = m_tabs->PageOf(&document))
        if (CVEMOView& view = *frame->View(); view.IsPressed() || view.IsToolLent()) view.CancelTool();
    if (!AgreesWithoutLooseObjects(this, document, u"保存"_s)) return SaveResult::Cancelled;
    // Stays Failed if no saver has been set.
    SaveResult result = SaveResult::Failed;
    if (m_saver) PreviewSession::SetAside(document, [&] { result = m_saver(document); });
    // A document that still has no path after saving keeps its tab text, and no file is reported
    // as used.
    if (result == SaveResult::Saved && !document.Path().isEmpty()) {
        if (const CChildFrame* frame = m_tabs->PageOf(&document)) m_tabs->ShowName(frame);
        ShowTitle();
        emit FileUsed(document.Path());
    }
    return result;
}

// Only asks, and saves if told to; the document stays open whatever the answer. It is brought to
// the front first, so that the user sees which picture is meant.
bool CMainFrame::MayClose(CVEMODoc& document) {
    Activate(&document);
    switch (CSaveQueryDlg(this, document.Title(), LossByClosing(document)).Ask()) {
        case CSaveQueryDlg::KeepOpen:
            return false;
        case CSaveQueryDlg::SaveFirst:
            // A save that failed or was cancelled counts as a no, otherwise the changes would be
            // lost with the document.
            return Save(document) == SaveResult::Saved;
        case CSaveQueryDlg::CloseUnsaved:
            break;
    }
    return true;
}

bool CMainFrame::CloseDocument(CVEMODoc* document) {
    return MayClose(*document) && CloseWithoutAsking(document);
}

// The order matters. The signal goes out while the document still exists, so listeners can let go
// of it. Taking the tab out before the deletion lets OnActiveChanged move everything on to the
// next document while the old one is still alive. False means that the document has no tab here.
bool CMainFrame::CloseWithoutAsking(CVEMODoc* document) {
    CChildFrame* frame = m_tabs->PageOf(document);
    if (!frame) return false;
    frame->View()->CancelTool();
    emit DocumentAboutToClose(document);
    m_tabs->removeTab(m_tabs->indexOf(frame));
    delete frame;
    // The counterpart of the call in AddDocument.
    if (m_tabs->count() == 0) KeepSpareImages(false);
    return true;
}

bool CMainFrame::eventFilter(QObject* watched, QEvent* event) {
    const bool opens = event->type() == QEvent::MouseButtonPress || event->type() == QEvent::Shortcut;
    // Tabs take no focus, and what is being typed is meant for the picture that is in front now.
    const bool turnsTab = (opens || event->type() == QEvent::Wheel) && watched == m_tabs->tabBar();
    // The filter runs before the control gets its event, so the entry is finished before the tab
    // turns or the menu opens. The event itself is passed on.
    if (turnsTab || (opens && OpensMenu(watched))) FinishEntry();
    return QMainWindow::eventFilter(watched, event);
}

bool CMainFrame::CloseAllDocuments() {
    // An open dialog may be working on a document, so nothing is closed beneath it.
    if (QApplication::activeModalWidget()) return false;
    // All are asked about before the first one goes: whoever decides to stay finds everything as it was.
    std::vector<CVEMODoc*> documents = Documents();
    // A panel's preview goes when another document comes to the front, so its own is the first.
    std::ranges::stable_partition(documents, [this](const CVEMODoc* document) {
        // True for one document at most; the rest keep their order. If B of A, B, C is in front
        // with a preview, they are asked about as B, A, C.
        return document == ActiveDocument() && PreviewSession::ShowsUnrecorded(*document);
    });
    // If the third of three is kept open, the first two stay as well, though a save that was
    // chosen for them has been done.
    for (CVEMODoc* document : documents)
        if (!MayClose(*document)) return false;
    // Documents() returned a list of its own, so removing tabs does not disturb the loop.
    for (CVEMODoc* document : documents) CloseWithoutAsking(document);
    return true;
}

void CMainFrame::closeEvent(QCloseEvent* event) {
    // If one document stays, the event is refused and the window remains.
    event->setAccepted(CloseAllDocuments());
}

void CMainFrame::AddBar(Qt::ToolBarArea area, QToolBar* bar) {
    addToolBar(area, bar);
    // A bar that is added later takes the state the others have now.
    bar->setVisible(m_barsShown);
    m_bars.push_back(bar);
}

void CMainFrame::ShowBars(bool shown) {
    // AddDocument calls this for each picture. Without the early return, a bar hidden on its own
    // would come back with the next one.
    if (shown == m_barsShown) return;
    m_barsShown = shown;
    for (QToolBar* bar : m_bars) bar->setVisible(shown);
    m_rightBar->ShowPanels(shown);
}

QDockWidget* CMainFrame::AddPanel(const QString& name, const QString& title, const QIcon& icon,
                                  QWidget* panel, PanelPlace place) {
    auto* dock = new QDockWidget(title, this);
    // Panel() searches by this name, so it must be unique among the docks.
    dock->setObjectName(name);
    dock->setWidget(panel);
    m_rightBar->Add(dock, icon, place == PanelPlace::Shared);
    // Turning a page or clicking its tab brings up the help for that page; panels of other kinds
    // have no such link.
    if (auto* pages = qobject_cast<CStackDialog*>(panel))
        for (const auto chosen : {&CStackDialog::PageChanged, &CStackDialog::TabClicked})
            connect(pages, chosen, this, [this, pages] { ShowHelp(pages->HelpPage()); });
    return dock;
}

QDockWidget* CMainFrame::Panel(const QString& name) const {
    return findChild<QDockWidget*>(name);
}

void CMainFrame::ShowPanel(const QString& name) {
    if (QDockWidget* dock = Panel(name)) m_rightBar->Show(dock);
}

void CMainFrame::ShowPanel(const QString& name, int page) {
    const QDockWidget* dock = Panel(name);
    // The page is set before the panel is shown. For a panel without pages the number is ignored,
    // and an unknown name does nothing.
    if (auto* pages = dock ? qobject_cast<CStackDialog*>(dock->widget()) : nullptr) pages->SetPage(page);
    ShowPanel(name);
}

void CMainFrame::OfferPanel(const QString& name) {
    if (!m_rightBar->WasShown(Panel(name))) ShowPanel(name);
}

bool CMainFrame::IsMemoryExhausted(double factor) const {
    qint64 bytes = 0;
    // The factor applies to all open documents together: with pictures of 40 MB and 60 MB, a
    // factor of 2 asks whether 200 MB are left.
    for (const CVEMODoc* document : Documents()) bytes += document->PictureBytes();
    return !IsMemoryLeft(factor * bytes);
}

// Takes an absolute amount and stays silent on failure, so the caller must report it; HasMemoryFor
// takes a factor and tells the user itself.
bool CMainFrame::MakeRoomFor(double bytes) {
    if (IsMemoryLeft(bytes)) return true;
    // The history can read its pictures again.
    Busily([] { PictureStore::OfThisProcess().FreeMemory(); });
    return IsMemoryLeft(bytes);
}

bool CMainFrame::HasMemoryFor(double factor) {
    if (!IsMemoryExhausted(factor)) return true;
    // The history can read its pictures again.
    Busily([] { PictureStore::OfThisProcess().FreeMemory(); });
    if (!IsMemoryExhausted(factor)) return true;
    Tell(kMemoryMessage);
    return false;
}

void CMainFrame::Tell(const QString& text) {
    // The text is captured as a copy, so the message does not depend on the caller's string.
    CProgressDlg::Afterwards(this, [this, text] { QMessageBox::information(this, u"Vemo"_s, text); });
}

bool CMainFrame::Succeeded(const Status& status) {
    // The reason is shown whether or not the status is good, and a failure without a reason
    // returns false without a message.
    if (!status.Reason().isEmpty()) Tell(status.Reason());
    return status.Ok();
}

void CMainFrame::SetDisplay(bool grid, bool rulers, QRgb workspace) {
    m_showGrid = grid;
    m_showRulers = rulers;
    m_workspace = workspace;
    // Sent after the three values are stored, because listeners read them back from the frame.
    emit DisplayChanged();
    for (CVEMODoc* document : Documents()) document->TellPictureChanged();
}

void CMainFrame::dragEnterEvent(QDragEnterEvent* event) {
    const QList<QUrl> urls = event->mimeData()->urls();
    // One local file among the dropped items is enough; dropEvent passes over the others.
    if (std::ranges::none_of(urls, &QUrl::isLocalFile) || QApplication::activeModalWidget()) return;
    event->setDropAction(Qt::CopyAction);
    event->accept();
}

void CMainFrame::dropEvent(QDropEvent* event) {
    // A copy, whatever the other program proposes: after a move it would delete the files.
    event->setDropAction(Qt::CopyAction);
    event->accept();
    // The other program waits until this function ends, so that questions come later.
    QTimer::singleShot(0, this, [this, urls = event->mimeData()->urls()] {
        // The list was copied out of the event, which is gone by now. A file that fails does not
        // stop the ones after it.
        for (const QUrl& url : urls)
            if (url.isLocalFile()) OpenPicture(url.toLocalFile());
    });
}

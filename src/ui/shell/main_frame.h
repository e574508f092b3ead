#pragma once

#include <QMainWindow>
#include <functional>
#include <memory>
#include <vector>

#include "core/color/profiles.h"
#include "core/document/document.h"
#include "core/tools/tool_id.h"
#include "ui/canvas/canvas_host.h"
#include "ui/shell/command_table.h"

class CVEMOView;
class CanvasTool;
class DocumentTabs;
class QDockWidget;
class QToolBar;
class RightBar;

inline const QString kMemoryMessage =
    QStringLiteral("所有图像数据累积已经到达内存极限，请立即保存，并关闭其他图像或使用其他软件继续修改");

// What became of saving a document. Only Saved may close it.
enum class SaveResult { Saved, Cancelled, Failed };

// The one window of the program: menus, bars, panels and a tab for each open document. It knows the
// documents, the commands and the tool settings; rooms bring it their tools and panels and never the other
// way round.
class CMainFrame : public QMainWindow, public CanvasHost {
    Q_OBJECT

  public:
    CMainFrame();
    ~CMainFrame() override;

    CommandTable& Commands() const { return *m_commands; }
    ToolSettings& Tools() override { return *m_tools; }

    // Documents. The frame owns them.
    CVEMOView* AddDocument(std::unique_ptr<CVEMODoc> document);
    std::vector<CVEMODoc*> Documents() const;
    CVEMODoc* ActiveDocument() const;
    CVEMOView* ActiveView() const;
    void Activate(CVEMODoc* document);
    // Opens a picture file as a document; says why when it can't.
    bool OpenPicture(const QString& path);

    // Closing asks whether to save. False when the document is still open.
    bool CloseDocument(CVEMODoc* document);
    bool CloseWithoutAsking(CVEMODoc* document);
    // All or none. None while a dialog or long work has the program, since it may hold a document.
    bool CloseAllDocuments();

    // How the program saves; set by the room that knows the dialogs.
    using Saver = std::function<SaveResult(CVEMODoc&)>;
    void SetSaver(Saver saver) { m_saver = std::move(saver); }
    SaveResult Save(CVEMODoc& document);

    // Tools. The factory makes the tool that a view works with.
    using ToolFactory = std::function<std::unique_ptr<CanvasTool>(ToolId, CVEMOView&)>;
    void SetToolFactory(ToolFactory factory);

    // Panels dock on the right and can be torn off; each has a button on the right bar. One with several
    // pages shows the help of the page that it turns to.
    enum class PanelPlace {
        Own,    // open from the start
        Shared  // closed at the start; all such panels lie in one place, one in front at a time
    };
    QDockWidget* AddPanel(const QString& name, const QString& title, const QIcon& icon, QWidget* panel,
                          PanelPlace place = PanelPlace::Own);
    QDockWidget* Panel(const QString& name) const;
    void ShowPanel(const QString& name);
    void ShowPanel(const QString& name, int page);
    // Shows a panel the first time that it is of use; whoever closes it then has it closed.
    void OfferPanel(const QString& name);
    // Bars appear with the first document and go with the last.
    void AddBar(Qt::ToolBarArea area, QToolBar* bar);

    // True when `factor` times the pictures of all documents is more than the memory that can be had.
    bool IsMemoryExhausted(double factor) const;
    // The same question before something begins; the user is told when it can't.
    bool HasMemoryFor(double factor) override;
    // For something whose needs are known; it tells nothing.
    static bool MakeRoomFor(double bytes);

    // A message. Inside long work it waits until that is over.
    void Tell(const QString& text) override;
    // Tells why something failed, unless the user gave it up. True when it did not fail.
    bool Succeeded(const Status& status);
    // Shows a help page, named without folder and ending.
    void ShowHelp(const QString& page) { emit HelpWanted(page); }

    QMenu* RecentMenu() const { return m_recentMenu; }

    // Display options.
    bool ShowGrid() const override { return m_showGrid; }
    bool ShowRulers() const override { return m_showRulers; }
    QRgb WorkspaceColor() const override { return m_workspace; }
    void SetDisplay(bool grid, bool rulers, QRgb workspace);

    ColorSettings colors;

  signals:
    void ActiveDocumentChanged(CVEMODoc* document);  // null after the last one
    void DocumentAboutToClose(CVEMODoc* document);
    void FileUsed(const QString& path);  // a picture was saved there, or is about to be opened
    void DisplayChanged();
    void HelpWanted(const QString& page);

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dropEvent(QDropEvent* event) override;

  private:
    void BuildMenus();
    void OnActiveChanged();
    void ShowTitle();
    // Asks whether to save. False when the document is to stay open.
    bool MayClose(CVEMODoc& document);
    void ShowBars(bool shown);

    std::unique_ptr<ToolSettings> m_tools;
    CommandTable* m_commands;
    DocumentTabs* m_tabs;
    QMenu* m_recentMenu = nullptr;
    RightBar* m_rightBar;
    std::vector<QToolBar*> m_bars;
    bool m_barsShown = false;
    Saver m_saver;
    ToolFactory m_makeTool;
    bool m_showGrid = false;
    bool m_showRulers = false;
    QRgb m_workspace = qRgb(206, 215, 231);
};

// The main window, for windows that nobody handed it to.
CMainFrame* GetMainFrame();
// The one that a view lies in.
CMainFrame& FrameOf(const CVEMOView& view);

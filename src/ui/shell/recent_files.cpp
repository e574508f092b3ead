/*
 * Keeps a list of picture paths in an ini file and mirrors it in a menu of the frame. CMruFile
 * holds no paths in memory: its methods read the file, and a change writes the whole list back.
 * FileUsed adds a path, choosing an item opens it, and each change made through the menu object is
 * followed by RebuildMenu.
 */
#include "ui/shell/recent_files.h"

#include <QFileInfo>
#include <QMenu>
#include <algorithm>

#include "core/base/folders.h"
#include "core/base/ini_file.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

namespace {

const QString kSection = u"Mru File"_s;

class RecentMenu : public QObject {
  public:
    explicit RecentMenu(CMainFrame& frame)
        : QObject(&frame), m_frame(frame), m_files(UserPath(u"MruFile.ini"_s)) {
        // Another running program may have changed the list meanwhile.
        connect(frame.RecentMenu(), &QMenu::aboutToShow, this, &RecentMenu::RebuildMenu);
        connect(&frame, &CMainFrame::FileUsed, this, &RecentMenu::Add);
        frame.Commands().Handle(
            kClearRecentFiles,
            [this](const CommandContext&) {
                m_files.Clear();
                RebuildMenu();
            },
            [this](const CommandContext&) { return !m_items.isEmpty(); });
        // This action stays in the menu as the mark before which RebuildMenu inserts the files, so
        // it has to be there first.
        frame.RecentMenu()->addAction(frame.Commands().Action(kClearRecentFiles));
        RebuildMenu();
    }

  private:
    void Add(const QString& path) {
        // The absolute form keeps one file from being listed twice under different relative paths.
        if (const QFileInfo file(path); file.isFile()) m_files.AddFile(file.absoluteFilePath());
        RebuildMenu();
    }

    void RebuildMenu() {
        QMenu* menu = m_frame.RecentMenu();
        // The item that was chosen may be the one that is asking.
        for (QAction* item : m_items) {
            menu->removeAction(item);
            item->deleteLater();
        }
        m_items.clear();
        QAction* clear = m_frame.Commands().Action(kClearRecentFiles);
        for (const QString& path : m_files.Files()) {
            // A single & would mark a shortcut letter, so "A&B.png" is shown from "A&&B.png"; the
            // lambda keeps the real path.
            auto* item = new QAction(QString(path).replace(u'&', u"&&"_s), menu);
            connect(item, &QAction::triggered, this, [this, path] { Open(path); });
            m_items << item;
        }
        // The separator is kept among the items, so it is removed with them and an empty list has
        // none.
        if (!m_items.isEmpty()) {
            auto* line = new QAction(menu);
            line->setSeparator(true);
            m_items << line;
        }
        menu->insertActions(clear, m_items);
        // The clear command is enabled by m_items, so this comes after the list is filled.
        m_frame.Commands().Refresh();
    }

    void Open(const QString& path) {
        // As with the command that asks for a file, only a drag stands in the way.
        if (CVEMOView* view = m_frame.ActiveView(); view && view->IsTracking()) {
            if (view->IsPressed()) return;
            if (view->IsToolLent()) view->CancelTool();
        }
        if (!m_frame.HasMemoryFor(3.2)) return;
        m_files.DropVanished();
        // This takes away the item whose lambda owns `path`; the reference holds because the item
        // is deleted later, not at once.
        RebuildMenu();
        if (QFileInfo(path).isFile())
            m_frame.OpenPicture(path);
        else
            m_frame.Tell(u"未发现该文件"_s);
    }

    CMainFrame& m_frame;
    CMruFile m_files;
    QList<QAction*> m_items;
};

}  // namespace

QStringList CMruFile::Files() const {
    const CIniFile file(m_strIniFile);
    QStringList files;
    // A larger number in the file is cut to kMost; zero or less gives an empty list.
    const int count = std::min(file.GetInt(kSection, u"FileNum"_s), kMost);
    for (int i = 1; i <= count; ++i) {
        const QString path = file.GetString(kSection, QString::number(i));
        if (!path.isEmpty()) files << path;
    }
    return files;
}

void CMruFile::AddFile(const QString& path) const {
    QStringList files = Files();
    // Already in front, so nothing is written. Otherwise the path moves up: adding c to a, b, c
    // gives c, a, b, and an eleventh path falls off the end.
    if (!files.isEmpty() && files.first().compare(path, m_paths) == 0) return;
    files.removeIf([&](const QString& file) { return file.compare(path, m_paths) == 0; });
    files.prepend(path);
    Save(files.mid(0, kMost));
}

void CMruFile::DropVanished() const {
    QStringList files = Files();
    if (files.removeIf([](const QString& file) { return !QFileInfo(file).isFile(); }) > 0) Save(files);
}

// A list that can't be written is no reason to disturb anybody.
void CMruFile::Save(const QStringList& files) const {
    QList<CIniFile::Entry> entries{{kSection, u"FileNum"_s, QString::number(files.size())}};
    // All ten slots are written, and value() gives an empty string past the end. With three files,
    // slots 4 to 10 are emptied, so no old path stays behind.
    for (int i = 0; i < kMost; ++i)
        entries << CIniFile::Entry{kSection, QString::number(i + 1), files.value(i)};
    (void)CIniFile(m_strIniFile).Write(entries);
}

void AddRecentFiles(CMainFrame& frame) {
    new RecentMenu(frame);
}

#pragma once

#include <QAction>
#include <QKeySequence>
#include <QObject>
#include <QString>
#include <functional>
#include <map>
#include <vector>

#include "ui/shell/command_id.h"

class CMainFrame;
class CVEMODoc;
class CVEMOView;
class QMenu;

// What a command works on. Document and view are there whenever the command says that it needs them.
struct CommandContext {
    CMainFrame& frame;
    CVEMODoc* document;
    CVEMOView* view;
};

using CommandHandler = std::function<void(const CommandContext&)>;
using CommandCondition = std::function<bool(const CommandContext&)>;

// `Pixels` is a document, for a command that works inside the selection if there is one: it is refused, with
// a message, while the selection lies beside the layer.
enum class Needs { Nothing, Document, Pixels, Selection };

// One command: all that menus, keys, help and the memory guard know of it. What it does is added by its room
// with CommandTable::Handle.
struct Command {
    int id;
    QString text;
    QString keys;
    QString prompt;       // for the status bar
    QString helpPage;     // without ".html"
    double memoryFactor;  // of the memory guard; 0 for none
    Needs needs;
};

// A place in the menu bar: a command, a separator (id 0), or a menu with a title and places of its own.
struct MenuPlace {
    int id = 0;
    QString title;
    std::vector<MenuPlace> places;
};

const std::vector<Command>& AllCommands();
const std::vector<MenuPlace>& MenuBarPlaces();
// The places of the submenu with this title, for pop-ups that repeat it.
const std::vector<MenuPlace>& PlacesOf(const QString& title);

// The commands of the running program, as actions.
class CommandTable : public QObject {
    Q_OBJECT

  public:
    explicit CommandTable(CMainFrame& frame);

    // Says what a command does, and when it can, if its row doesn't tell. A room calls this for its own rows.
    void Handle(int id, CommandHandler handler, CommandCondition possible = {});

    // Runs a command as its menu item would: the guard, the handler. Nothing when it is disabled.
    void Run(int id);

    QAction* Action(int id) const;
    static const Command& Row(int id);

    void FillMenu(QMenu* menu, const std::vector<MenuPlace>& places);

    // Enables what can run now: with a document, with a selection.
    void Refresh();

  signals:
    // A menu item is pointed at.
    void Pointed(const QString& helpPage);

  private:
    void AskToEndLine(CVEMOView& view, const QString& howToEnd);

    CMainFrame& m_frame;
    std::map<int, QAction*> m_actions;
    std::map<int, CommandHandler> m_handlers;
    std::map<int, CommandCondition> m_conditions;
};

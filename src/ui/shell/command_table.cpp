/*
 * Makes an action of every command row and decides when it can run and what happens when it does.
 * Rooms add handlers and conditions with Handle; Refresh combines them with the document and
 * selection to enable the actions. Run checks again, deals with a stroke or outline in progress,
 * asks the guards, and only then calls the handler. Menus are filled with the same actions, so a
 * change of state shows everywhere at once.
 */
#include "ui/shell/command_table.h"

#include <QMenu>
#include <QTimer>

#include "core/base/memory.h"
#include "core/document/document.h"
#include "ui/canvas/layer_hints.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/finish_entry.h"

using namespace Qt::Literals::StringLiterals;

CommandTable::CommandTable(CMainFrame& frame) : QObject(&frame), m_frame(frame) {
    for (const Command& row : AllCommands()) {
        auto* action = new QAction(row.text, &frame);
        action->setStatusTip(row.prompt);
        if (!row.keys.isEmpty()) action->setShortcut(QKeySequence(row.keys));
        // A desktop that is busy with a large copy tells late that the key was let go.
        action->setAutoRepeat(row.memoryFactor == 0);
        // Stays off until Handle brings a handler and Refresh finds that the command can run.
        action->setEnabled(false);
        connect(action, &QAction::triggered, this, [this, id = row.id] { Run(id); });
        // Keeps a reference to the row, so AllCommands must return one list that lasts and doesn't
        // change.
        connect(action, &QAction::hovered, this, [this, &row] {
            if (!row.helpPage.isEmpty()) emit Pointed(row.helpPage);
        });
        // The shortcut works in every window of the frame.
        frame.addAction(action);
        m_actions[row.id] = action;
    }
}

// A second call for the same id replaces the handler, but an empty condition leaves an earlier one
// in force.
void CommandTable::Handle(int id, CommandHandler handler, CommandCondition possible) {
    m_handlers[id] = std::move(handler);
    if (possible) m_conditions[id] = std::move(possible);
    Refresh();
}

QAction* CommandTable::Action(int id) const {
    // Throws for an id without a row.
    return m_actions.at(id);
}

const Command& CommandTable::Row(int id) {
    // Built at the first call and kept; it points into the list of AllCommands.
    static const std::map<int, const Command*> rows = [] {
        std::map<int, const Command*> map;
        for (const Command& row : AllCommands()) map[row.id] = &row;
        return map;
    }();
    return *rows.at(id);
}

void CommandTable::AskToEndLine(CVEMOView& view, const QString& howToEnd) {
    m_frame.Tell(u"线条还没有画完，所以这个命令没有执行。\n\n请先完成它："_s + howToEnd + u"。"_s);
    // The keys are for the line now, also when a dialog had them, which gets them back first.
    QTimer::singleShot(0, &view, [this, &view] {
        // The view is the timer's context, so this is dropped if the view is gone by then.
        m_frame.activateWindow();
        view.setFocus();
    });
}

void CommandTable::Run(int id) {
    const Command& row = Row(id);
    const auto handler = m_handlers.find(id);
    FinishEntry();
    // Comes after FinishEntry, so that the test below sees the state it leaves behind.
    Refresh();
    if (handler == m_handlers.end() || !m_actions[id]->isEnabled()) return;
    // Can be null for a row with Needs::Nothing, hence the test before IsTracking.
    CVEMOView* view = m_frame.ActiveView();
    // The selection that is seen is another layer's: nothing is disturbed for it, however little of an
    // outline is drawn.
    if (id == kSelectNone && !view->GetDocument()->CurrentLayer().selection.IsValid())
        return view->ShowHint(WhoseSelection(*view));
    // Nothing starts inside a stroke or drag. An outline that waits for its next point stays through saving
    // and through commands that need no picture, and undoing takes back its last one.
    if (view && view->IsTracking()) {
        // While the button is down the command is dropped without a word.
        if (view->IsPressed()) return;
        if (id == kUndo) return view->Tool()->TakeBackPoint();
        // A command with a memory factor counts too, whatever its row needs.
        const bool needsPicture =
            row.needs == Needs::Pixels || row.needs == Needs::Selection || row.memoryFactor > 0;
        if (const QString howToEnd = view->Tool()->UnfinishedLine(); needsPicture && !howToEnd.isEmpty())
            return AskToEndLine(*view, howToEnd);
        const bool keepsOutline = row.needs == Needs::Nothing || id == kFileSave || id == kFileSaveAs;
        // Saving keeps the outline of the view's own tool, but a lent tool is cancelled even then.
        if (view->IsToolLent() || !keepsOutline) view->CancelTool();
    }
    if (row.needs == Needs::Pixels &&
        !m_frame.Succeeded(m_frame.ActiveDocument()->CurrentLayer().CheckSelection()))
        return;
    // Asked last before the handler, so that a command refused for other reasons brings no word
    // about memory.
    if (row.memoryFactor > 0 && !m_frame.HasMemoryFor(row.memoryFactor)) return;
    m_frame.Succeeded(WhileMemoryLasts([&] { handler->second({m_frame, m_frame.ActiveDocument(), view}); }));
}

void CommandTable::FillMenu(QMenu* menu, const std::vector<MenuPlace>& places) {
    for (const MenuPlace& place : places) {
        // A submenu needs a negative id: 0, the default, makes a separator even if a title is set.
        if (place.id == 0)
            menu->addSeparator();
        else if (place.id > 0)
            menu->addAction(Action(place.id));
        else
            FillMenu(menu->addMenu(place.title), place.places);
    }
}

void CommandTable::Refresh() {
    CVEMODoc* document = m_frame.ActiveDocument();
    const CommandContext context{m_frame, document, m_frame.ActiveView()};
    const bool selected = document && document->CurrentLayer().selection.IsValid();
    // The document is tested first because the view is dereferenced.
    const bool seesAnothers = document && !WhoseSelection(*context.view).isEmpty();
    for (const Command& row : AllCommands()) {
        // kSelectNone also stays enabled when only another layer's selection is seen, so that Run
        // can show its hint.
        const bool there =
            row.needs == Needs::Nothing ||
            (row.needs == Needs::Selection ? selected || (row.id == kSelectNone && seesAnothers)
                                           : document != nullptr);
        const auto condition = m_conditions.find(row.id);
        // The condition is asked last, so a room's condition can rely on the document its row
        // needs.
        m_actions[row.id]->setEnabled(there && m_handlers.count(row.id) > 0 &&
                                      (condition == m_conditions.end() || condition->second(context)));
    }
}

const std::vector<MenuPlace>& PlacesOf(const QString& title) {
    // Held in a std::function because it calls itself. It looks into each menu before going on to
    // the next place, and the first match wins.
    const std::function<const MenuPlace*(const std::vector<MenuPlace>&)> find =
        [&](const std::vector<MenuPlace>& places) -> const MenuPlace* {
        for (const MenuPlace& place : places) {
            if (place.title == title) return &place;
            if (const MenuPlace* inside = find(place.places)) return inside;
        }
        return nullptr;
    };
    // Static, as the caller gets a reference; an unknown title gives this empty list.
    static const std::vector<MenuPlace> none;
    const MenuPlace* place = find(MenuBarPlaces());
    return place ? place->places : none;
}

/*
 * Ties command ids to handlers in the frame's command table. A handler finds the frame, document
 * and view in its context, and a second lambda, where given, tells whether the command can be
 * used. Ticks in the menus are not kept up to date all the time but set just before their menu
 * opens. The menus must exist before AddShellCommands runs, since it searches them for the actions
 * to mark.
 */
#include "ui/shell/shell_commands.h"

#include <QActionGroup>
#include <QMenu>
#include <QMenuBar>
#include <QMessageBox>
#include <QStatusBar>

#include "core/picture/look_alike.h"
#include "ui/canvas/layer_hints.h"
#include "ui/canvas/view.h"
#include "ui/shell/loose_objects.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/busy.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Moves the current layer through its steps. The other layers keep theirs.
void GoToStep(const CommandContext& context, int step) {
    CVEMODoc& document = *context.document;
    // A reference, so after the jump it shows the new position and picture; the old ones are
    // copied before it.
    const CLayerImage& layer = document.CurrentLayer();
    const int last = static_cast<int>(layer.steps.size()) - 1, from = layer.position;
    const QImage before = layer.picture;
    // Callers may pass any number: with five steps, INT_MAX becomes 4. The layer must have at
    // least one step, or the range of the clamp would be upside down.
    const Status status =
        Busily([&] { return document.GoToHistoryStep(document.CurrentIndex(), std::clamp(step, 0, last)); });
    if (!status) return context.frame.Tell(status.Reason());
    // Step k leads from position k - 1 to k, so the steps passed are low + 1 to high. Going from 5
    // back to 2 looks at steps 3, 4 and 5; the one at 2 stays in force and is left out.
    const auto first = layer.steps.begin() + 1;
    const auto [low, high] = std::minmax(from, layer.position);
    const auto changesMore = [](const HistoryStep& step) {
        return step.kind == StepKind::ColorMode || step.kind == StepKind::Channels;
    };
    // False only when there are several layers, the picture looks as before, and no step passed
    // was a change of colour mode or channels. The steps are checked as well because such a change
    // can leave this layer's picture looking the same.
    document.TellWorkDone(document.LayerCount() == 1 || !LookAlike(before, layer.picture) ||
                          std::any_of(first + low, first + high, changesMore));
}

void AddHistoryCommands(CommandTable& commands) {
    // Position 0 is the state that the layer started with, so there is nothing before it.
    const auto canGoBack = [](const CommandContext& c) { return c.document->CurrentLayer().position > 0; };
    const auto canGoOn = [](const CommandContext& c) {
        const CLayerImage& layer = c.document->CurrentLayer();
        return layer.position + 1 < static_cast<int>(layer.steps.size());
    };
    const auto back = [](const CommandContext& c) { GoToStep(c, c.document->CurrentLayer().position - 1); };
    const auto on = [](const CommandContext& c) { GoToStep(c, c.document->CurrentLayer().position + 1); };
    // It also takes back the points of an outline, which may be there before the first step.
    commands.Handle(kUndo, [=](const CommandContext& c) {
        // This command has no condition, so it checks for itself. At the first step a lone layer
        // does nothing, while with several layers a hint says that history belongs to the current
        // one.
        if (canGoBack(c)) return back(c);
        if (c.document->LayerCount() > 1)
            c.view->ShowHint(u"当前图层%1没有更早的一步；要还原别的图层，请先在图层面板中选择它"_s.arg(
                QuotedName(*c.view, c.document->CurrentLayer())));
    });
    commands.Handle(kStepBack, back, canGoBack);
    commands.Handle(kStepForward, on, canGoOn);
    commands.Handle(
        kStepNewest, [](const CommandContext& c) { GoToStep(c, INT_MAX); }, canGoOn);
    commands.Handle(
        kStepFirst, [](const CommandContext& c) { GoToStep(c, 0); }, canGoBack);
}

void AddDocumentCommands(CommandTable& commands) {
    commands.Handle(kFileClose, [](const CommandContext& c) { c.frame.CloseDocument(c.document); });
    const auto save = [](const CommandContext& c) { c.frame.Save(*c.document); };
    commands.Handle(kFileSave, save);
    commands.Handle(kFileSaveAs, save);
    commands.Handle(kFileSaveAndClose, [](const CommandContext& c) {
        // A cancelled or failed save ends here with the document open. After a good one the
        // question about saving would be pointless, hence the close that doesn't ask.
        if (c.frame.Save(*c.document) == SaveResult::Saved && AgreesToClose(&c.frame, *c.document))
            c.frame.CloseWithoutAsking(c.document);
    });
    // Goes through the window's closeEvent, as its close button does.
    commands.Handle(kExit, [](const CommandContext& c) { c.frame.close(); });
}

// A menu item with a tick that shows and hides a bar.
void AddBarToggle(CMainFrame& frame, int id, const QString& bar) {
    CommandTable& commands = frame.Commands();
    QAction* action = commands.Action(id);
    action->setCheckable(true);
    // Looks the bar up by object name at each use, so it may be added after this call; while it is
    // missing, the command does nothing and the tick stays off.
    const auto find = [bar](const CMainFrame& frame) { return frame.findChild<QWidget*>(bar); };
    commands.Handle(id, [find](const CommandContext& c) {
        if (QWidget* bar = find(c.frame)) bar->setVisible(!bar->isVisible());
    });
    // Only menus that hold the action get the connection. Reading the bar as the menu opens keeps
    // the tick right even when something else has hidden the bar.
    for (const QMenu* menu : frame.menuBar()->findChildren<QMenu*>())
        if (menu->actions().contains(action))
            QObject::connect(menu, &QMenu::aboutToShow, action, [&frame, action, find] {
                const QWidget* bar = find(frame);
                action->setChecked(bar && bar->isVisible());
            });
}

// The menu of colour modes marks the one that the active document is in.
void AddModeMarks(CMainFrame& frame) {
    static constexpr std::pair<int, ColorMode> modes[] = {{kModeGray, ColorMode::Gray},
                                                          {kModeDuotone, ColorMode::Duotone},
                                                          {kModeRgb, ColorMode::Rgb},
                                                          {kModeCmyk, ColorMode::Cmyk},
                                                          {kModeMultichannel, ColorMode::Multichannel}};
    const CommandTable& commands = frame.Commands();
    QAction* depth = commands.Action(kModeEightBits);  // there is no other
    depth->setCheckable(true);
    auto* group = new QActionGroup(depth);
    // Allows no tick at all, which is needed without a document or in a mode that isn't listed; a
    // strictly exclusive group would hold on to its last tick.
    group->setExclusionPolicy(QActionGroup::ExclusionPolicy::ExclusiveOptional);
    for (const auto& [id, mode] : modes) {
        commands.Action(id)->setCheckable(true);
        group->addAction(commands.Action(id));
    }
    for (const QMenu* menu : frame.menuBar()->findChildren<QMenu*>())
        if (menu->actions().contains(depth))
            QObject::connect(menu, &QMenu::aboutToShow, depth, [&frame, &commands, depth] {
                const CVEMODoc* document = frame.ActiveDocument();
                for (const auto& [id, mode] : modes)
                    commands.Action(id)->setChecked(document && document->Mode() == mode);
                // The pointer serves as a yes or no: ticked whenever a document is open.
                depth->setChecked(document);
            });
}

void AddScreenCommands(CommandTable& commands) {
    const auto showBars = [](const CommandContext& c) {
        c.frame.statusBar()->show();
        // Without a document the tool bar stays away, as bars come only with the first one.
        if (auto* tools = c.frame.findChild<QWidget*>(u"LeftToolBar"_s); tools && c.document) tools->show();
    };
    commands.Handle(kNormalScreen, [showBars](const CommandContext& c) {
        c.frame.setWindowState(c.frame.windowState() & ~Qt::WindowFullScreen);  // as large as it was before
        showBars(c);
    });
    commands.Handle(kToolbarFullScreen, [showBars](const CommandContext& c) {
        c.frame.setWindowState(c.frame.windowState() | Qt::WindowFullScreen);
        showBars(c);
    });
    commands.Handle(kShowRightBar,
                    [](const CommandContext& c) { c.frame.findChild<QWidget*>(u"RightBar"_s)->show(); });
    const auto next = [](const CommandContext& c, int by) {
        const auto documents = c.frame.Documents();
        const int count = static_cast<int>(documents.size());
        const int at =
            static_cast<int>(std::find(documents.begin(), documents.end(), c.document) - documents.begin());
        // Adding count keeps the sum from going negative. Of three documents, going back from 0
        // gives (0 - 1 + 3) % 3 = 2, and going on from 2 gives 6 % 3 = 0. There must be at least
        // one document, or this would divide by zero.
        c.frame.Activate(documents[(at + by + count) % count]);
    };
    commands.Handle(kNextPicture, [next](const CommandContext& c) { next(c, 1); });
    commands.Handle(kPreviousPicture, [next](const CommandContext& c) { next(c, -1); });
}

}  // namespace

void AddShellCommands(CMainFrame& frame) {
    CommandTable& commands = frame.Commands();
    AddDocumentCommands(commands);
    AddHistoryCommands(commands);
    AddScreenCommands(commands);
    AddModeMarks(frame);
    AddBarToggle(frame, kViewToolBar, u"OptionBar"_s);
    // AddBarToggle finds its bar by this name.
    frame.statusBar()->setObjectName(u"StatusBar"_s);
    AddBarToggle(frame, kViewStatusBar, u"StatusBar"_s);
    commands.Handle(kAbout, [](const CommandContext& c) {
        QMessageBox::about(&c.frame, u"关于 Vemo"_s, u"Vemo V1.0 版"_s);
    });
}

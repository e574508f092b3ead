#include "ui/shell/shell_commands.h"

#include <QMessageBox>
#include <QStatusBar>

#include "ui/shell/busy.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Moves the current layer through its steps. The other layers keep theirs.
void GoToStep(const CommandContext& context, int step) {
    CVEMODoc& document = *context.document;
    const BusyCursor busy;
    const int last = static_cast<int>(document.CurrentLayer().steps.size()) - 1;
    const Status status = document.GoToHistoryStep(document.CurrentIndex(), std::clamp(step, 0, last));
    if (!status) context.frame.Tell(status.Reason());
}

void AddHistoryCommands(CommandTable& commands) {
    const auto back = [](const CommandContext& c) { GoToStep(c, c.document->CurrentLayer().position - 1); };
    commands.Handle(kUndo, back);
    commands.Handle(kStepBack, back);
    commands.Handle(kStepForward, [](const CommandContext& c) { GoToStep(c, c.document->CurrentLayer().position + 1); });
    commands.Handle(kStepNewest, [](const CommandContext& c) { GoToStep(c, INT_MAX); });
    commands.Handle(kStepFirst, [](const CommandContext& c) { GoToStep(c, 0); });
}

void AddFileCommands(CommandTable& commands) {
    commands.Handle(kFileClose, [](const CommandContext& c) { c.frame.CloseDocument(c.document); });
    const auto save = [](const CommandContext& c) { c.frame.Save(*c.document); };
    commands.Handle(kFileSave, save);
    commands.Handle(kFileSaveAs, save);
    commands.Handle(kFileSaveAndClose, [](const CommandContext& c) {
        if (c.frame.Save(*c.document) == CMainFrame::SaveResult::Saved) c.frame.CloseWithoutAsking(c.document);
    });
    commands.Handle(kExit, [](const CommandContext& c) { c.frame.close(); });
}

void AddScreenCommands(CommandTable& commands) {
    commands.Handle(kNormalScreen, [](const CommandContext& c) {
        if (c.frame.isFullScreen()) c.frame.showMaximized();
        c.frame.statusBar()->show();
    });
    commands.Handle(kToolbarFullScreen, [](const CommandContext& c) {
        c.frame.showFullScreen();
        c.frame.statusBar()->show();
    });
    const auto toggle = [](QWidget* bar) { bar->setVisible(!bar->isVisible()); };
    commands.Handle(kShowRightBar, [](const CommandContext& c) { c.frame.findChild<QWidget*>(u"RightBar"_s)->show(); });
    commands.Handle(kViewToolBar, [toggle](const CommandContext& c) {
        if (auto* bar = c.frame.findChild<QWidget*>(u"OptionBar"_s)) toggle(bar);
    });
    commands.Handle(kViewStatusBar, [toggle](const CommandContext& c) { toggle(c.frame.statusBar()); });
    const auto next = [](const CommandContext& c, int by) {
        const auto documents = c.frame.Documents();
        const int count = static_cast<int>(documents.size());
        const int at = static_cast<int>(std::find(documents.begin(), documents.end(), c.document) - documents.begin());
        c.frame.Activate(documents[(at + by + count) % count]);
    };
    commands.Handle(kNextPicture, [next](const CommandContext& c) { next(c, 1); });
    commands.Handle(kPreviousPicture, [next](const CommandContext& c) { next(c, -1); });
}

}  // namespace

void AddShellCommands(CMainFrame& frame) {
    CommandTable& commands = frame.Commands();
    AddFileCommands(commands);
    AddHistoryCommands(commands);
    AddScreenCommands(commands);
    commands.Handle(kAbout, [](const CommandContext& c) {
        QMessageBox::about(&c.frame, u"关于 Vemo"_s, u"Vemo V1.0 版"_s);
    });
}

/*
 * Builds a grid of buttons, two in a row, that run commands of the main window or open menus of
 * them. Each button follows the enabled state of the QAction of its command, so the rules for when
 * a command is allowed stay in the command table.
 */
#include "ui/panels/selection_page.h"

#include <QGridLayout>
#include <QMenu>
#include <QPushButton>

#include "ui/look/icons.h"
#include "ui/select/select_commands.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

CPropertyLayerSelectionDlg::CPropertyLayerSelectionDlg(CMainFrame& frame) {
    CommandTable& commands = frame.Commands();
    auto* grid = new QGridLayout(this);
    const auto add = [&](const QString& text, int command) {
        auto* button = new QPushButton(text);
        // The count before adding gives the place: the fifth button finds 4 and goes to row 2,
        // column 0.
        const int count = grid->count();
        grid->addWidget(button, count / 2, count % 2);
        // A menu is of use as long as its first command is.
        const QAction* action = commands.Action(command);
        const auto follow = [button, action] { button->setEnabled(action->isEnabled()); };
        connect(action, &QAction::enabledChanged, button, follow);
        // The signal tells only of later changes, so the present state is taken once by hand.
        follow();
        return button;
    };
    const auto addCommand = [&](const QString& text, int command) {
        auto* button = add(text, command);
        button->setToolTip(CommandTable::Row(command).prompt);
        connect(button, &QPushButton::clicked, this, [&commands, command] { commands.Run(command); });
    };
    const auto addMenu = [&](const QString& text, const QString& title, int first) {
        auto* menu = new QMenu(this);
        commands.FillMenu(menu, PlacesOf(title));
        add(text, first)->setMenu(menu);
    };
    addCommand(u"取消"_s, kSelectNone);
    addCommand(u"反选"_s, kSelectInverse);
    addMenu(u"变形"_s, u"选区变形"_s, kSelectRotate);
    addMenu(u"修改"_s, u"修改(&M)"_s, kSelectBorder);
    addCommand(u"填充"_s, kEditFill);
    addCommand(u"描边"_s, kEditStroke);
    // The empty row below the buttons takes the spare height.
    grid->setRowStretch(grid->rowCount(), 1);
}

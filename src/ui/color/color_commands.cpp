/*
 * Ties the colour windows and the colour modes to the frame's command table. A choice in the
 * settings window arrives through its Chosen signal, goes into frame.colors and passes its CMYK
 * profile on to the colour board. The board keeps that profile for the whole class, so it is set
 * once here and again after each choice.
 */
#include "ui/color/color_commands.h"

#include <QMessageBox>
#include <QTimer>

#include "core/color/pun_color.h"
#include "ui/color/color_modes.h"
#include "ui/color/color_settings_dialog.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/color_board.h"

void AddColorCommands(CMainFrame& frame) {
    // Both live as long as the frame, so that they come back with what was last chosen in them.
    auto* settings = new CColorSettingsDlg(frame.colors, &frame);
    auto* board = new CColorBoardDlg(&frame);
    CColorBoardDlg::SetCmykProfile(frame.colors.m_strCmykProfile);
    QObject::connect(settings, &CColorSettingsDlg::Chosen, &frame, [&frame](const ColorSettings& chosen) {
        frame.colors = chosen;
        CColorBoardDlg::SetCmykProfile(chosen.m_strCmykProfile);
    });

    const auto showSettings = [settings](const CommandContext&) {
        settings->show();
        settings->raise();
        settings->activateWindow();
    };
    frame.Commands().Handle(kColorSettings, showSettings);
    frame.Commands().Handle(kEditColorSettings, showSettings);
    frame.Commands().Handle(kColorBoard, [board](const CommandContext&) { board->exec(); });
    AddModeCommands(frame);

    // Said once the window is there.
    if (const Status& tables = PunColorTables::OfThisProgram().GetStatus(); !tables)
        QTimer::singleShot(0, &frame, [&frame, &tables] {
            // The zero timer waits for the event loop to run; with the frame as its context, the
            // call is dropped if the frame is gone by then.
            QMessageBox::warning(&frame, frame.windowTitle(), tables.Reason());
        });
}

/*
 * Lets the user choose a file and hands it to the frame to open; an empty path, as after
 * cancelling, opens nothing.
 */
#include "ui/image/file_commands.h"

#include <QFileDialog>

#include "core/document/compositor.h"
#include "core/image/save_picture.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

void AddFileCommands(CMainFrame& frame) {
    frame.Commands().Handle(kFileOpen, [](const CommandContext& c) {
        const QString path = QFileDialog::getOpenFileName(&c.frame);
        if (!path.isEmpty()) c.frame.OpenPicture(path);
    });
}

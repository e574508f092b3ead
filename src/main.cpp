#include "core/base/memory.h"
#include "core/file/decoder_process.h"
#include "ui/look/icons.h"
#include "ui/look/style.h"
#include "ui/look/toolkit_texts.h"
#include "ui/program.h"
#include "ui/shell/application.h"
#include "ui/shell/main_frame.h"

int main(int argc, char** argv) {
    SpareAddresses();
    // Under Wayland the toolkit can't dock, place or raise windows.
    const bool isFree = qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM");
    if (isFree) qputenv("QT_QPA_PLATFORM", "xcb;wayland");
    CVEMOApp app(argc, argv);
    if (isFree) qunsetenv("QT_QPA_PLATFORM");  // programs started from here choose for themselves
    app.setApplicationName(QStringLiteral("Vemo"));
    app.setWindowIcon(IconOf(PanelIcon::Program));
    ToolkitTexts texts;
    app.installTranslator(&texts);
    ApplyHouseStyle(app);

    const DecoderInWaiting decoder;
    CMainFrame frame;
    AddAllRooms(frame);
    frame.showMaximized();
    return app.exec();
}

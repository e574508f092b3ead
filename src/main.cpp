#include <QApplication>
#include <QLibraryInfo>
#include <QTranslator>

#include "ui/adjust/pixel_commands.h"
#include "ui/image/file_commands.h"
#include "ui/panels/panels.h"
#include "ui/select/select_commands.h"
#include "ui/shell/icons.h"
#include "ui/shell/main_frame.h"
#include "ui/shell/shell_commands.h"
#include "ui/tools/tools.h"
#include "ui/widgets/style.h"

int main(int argc, char** argv) {
    QApplication app(argc, argv);
    app.setApplicationName(QStringLiteral("Vemo"));
    app.setWindowIcon(IconOf(PanelIcon::Program));
    // The toolkit's own texts, such as those of its print dialog.
    QTranslator translator;
    if (translator.load(QStringLiteral("qtbase_zh_CN"), QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        app.installTranslator(&translator);
    ApplyHouseStyle(app);

    CMainFrame frame;
    AddShellCommands(frame);
    AddFileCommands(frame);
    AddPixelCommands(frame);
    AddSelectCommands(frame);
    AddTools(frame);
    AddPanels(frame);
    frame.showMaximized();
    return app.exec();
}

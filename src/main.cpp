#include <QApplication>
#include <QLibraryInfo>
#include <QTranslator>

#include "ui/program.h"
#include "ui/shell/icons.h"
#include "ui/shell/main_frame.h"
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
    AddAllRooms(frame);
    frame.showMaximized();
    return app.exec();
}

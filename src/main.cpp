#include <QApplication>

#include "ui/program.h"
#include "ui/shell/icons.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/style.h"
#include "ui/widgets/toolkit_texts.h"

int main(int argc, char** argv) {
    QApplication app(argc, argv);
    app.setApplicationName(QStringLiteral("Vemo"));
    app.setWindowIcon(IconOf(PanelIcon::Program));
    ToolkitTexts texts;
    app.installTranslator(&texts);
    ApplyHouseStyle(app);

    CMainFrame frame;
    AddAllRooms(frame);
    frame.showMaximized();
    return app.exec();
}

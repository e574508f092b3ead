// Takes the pictures of the help pages. Run it with `ninja help_pictures` when the look of
// the program or of an effect has changed.
#include <QApplication>

#include "album.h"
#include "ui/look/style.h"

int main(int argc, char** argv) {
    QApplication app(argc, argv);
    ApplyHouseStyle(app);
    if (argc != 2) return 2;
    const Album album{QDir(QString::fromLocal8Bit(argv[1]))};
    TakeAdjustments(album);
    TakeStyles(album);
    TakeFilters(album);
    TakeLights(album);
    TakeImitation(album);
    TakeToolsAndPanels(album);
    return 0;
}

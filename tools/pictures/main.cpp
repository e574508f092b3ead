#include <QCoreApplication>
#include <QDir>
#include <cstdio>

#include "pictures.h"

using namespace Qt::Literals::StringLiterals;

// make_pictures FIGURES SHARE: fills the folders brush, mask and ShapeModel in SHARE.
int main(int argc, char** argv) {
    QCoreApplication app(argc, argv);
    const QStringList arguments = app.arguments();
    if (arguments.size() != 3) {
        std::fputs("make_pictures FIGURES SHARE\n", stderr);
        return 2;
    }
    const QString figures = arguments[1];
    const QDir share(arguments[2]);
    // Emptied first: whatever lies in these folders is offered to the user.
    const auto empty = [&](const QString& name) {
        QDir(share.filePath(name)).removeRecursively();
        share.mkpath(name);
        return share.filePath(name);
    };
    if (MakeTips(empty(u"brush"_s), figures) && MakeTextures(empty(u"mask"_s)) &&
        MakeShapes(empty(u"ShapeModel"_s), figures))
        return 0;
    std::fputs("make_pictures: a picture could not be made\n", stderr);
    return 1;
}

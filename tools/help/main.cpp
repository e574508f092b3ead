// Makes the help pages: one for each command, tool and panel, from the tables of the program and the texts of
// data/help.
#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <cstdio>

#include "pages.h"
#include "ui/look/toolkit_texts.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The loop in main compares page names with these two, so the lists are added only to pages of
// exactly these names, and the links at the foot of every page lead to them.
const QString kHome = u"帮助首页"_s;
const QString kKeys = u"快捷键表"_s;

// All four values go in by one call of arg, so a percent sign with a digit inside the body stays
// as it is.
QString Document(const QString& title, const QString& body) {
    return u"<!DOCTYPE html>\n<html lang=\"zh-CN\">\n<head><meta "
           u"charset=\"utf-8\"><title>%1</title></head>\n<body>\n"
           "%2<hr>\n<p class=\"place\"><a href=\"%3.html\">帮助首页</a> · <a "
           "href=\"%4.html\">快捷键表</a></p>\n"
           "</body>\n</html>\n"_s.arg(title, body, kHome, kKeys);
}

}  // namespace

int main(int argc, char** argv) {
    QCoreApplication app(argc, argv);
    ToolkitTexts toolkit;  // for the names of keys
    app.installTranslator(&toolkit);
    if (argc != 3) {
        std::fprintf(stderr, "usage: make_help TEXTS PAGES\n");
        return 2;
    }
    const QDir source(QString::fromLocal8Bit(argv[1])), target(QString::fromLocal8Bit(argv[2]));
    QStringList files;
    for (const QFileInfo& file : source.entryInfoList({u"*.txt"_s}, QDir::Files)) files << file.filePath();
    const auto texts = ReadTexts(files);
    const auto subjects = SubjectsOfPages();

    // The union of both sources: a page may have only a text or only subjects, and value() below
    // gives an empty one for the half that is absent. Each page is written once.
    QStringList pages = texts.keys();
    for (const QString& page : subjects.keys())
        if (!texts.contains(page)) pages << page;
    for (const QString& page : pages) {
        QString body = PageHtml(page, subjects.value(page), texts.value(page));
        if (page == kHome) body += Contents();
        if (page == kKeys) body += KeyTable();
        QFile file(target.filePath(page + u".html"_s));
        const QByteArray bytes = Document(page, body).toUtf8();
        // The first page that cannot be opened or is written short ends the run with 1; pages
        // written before it stay in the folder.
        if (!file.open(QFile::WriteOnly) || file.write(bytes) != bytes.size()) {
            std::fprintf(stderr, "cannot write %s\n", qPrintable(file.fileName()));
            return 1;
        }
    }
    return 0;
}

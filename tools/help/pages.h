#pragma once

#include <QMap>
#include <QString>
#include <QStringList>

// What a page is about: a command or a tool.
struct HelpSubject {
    QString name;
    QString icon;   // address that the help bar turns into a picture
    QString place;  // where it is found: "文件 › 模式"
    QString keys;
    QString prompt;
};

// A text of data/help: title and icon are empty where the tables tell them.
struct HelpText {
    QString title;
    QString icon;
    QString body;
};

// All pages that the tables name, with what they are about.
QMap<QString, QList<HelpSubject>> SubjectsOfPages();

// Reads texts. A page begins with "= name | title | icon"; blank lines divide paragraphs.
QMap<QString, HelpText> ReadTexts(const QStringList& files);

QString PageHtml(const QString& page, const QList<HelpSubject>& subjects, const HelpText& text);

// Lists made from the tables, for the home page and the page of keys.
QString Contents();
QString KeyTable();

/*
 * Builds the HTML body of a page from its subjects in the tables and its text from the data files.
 * ReadTexts sorts the lines of the files into a map by page name, and PageHtml later joins
 * heading, place and keys, the text and the table of members. Text goes into the HTML unescaped,
 * so tags in it work as tags. The functions share no state and hand on finished strings, where an
 * empty string means that the part is left out.
 */
#include "pages.h"

#include <QFile>

using namespace Qt::Literals::StringLiterals;

namespace {

// "光源 刺球 火花" shows the pictures 光源-刺球.png and 光源-火花.png side by side, each over its name.
QString Gallery(const QString& words) {
    // Runs of blanks and line breaks become one space first, so no caption is empty. As spaces
    // divide the captions, none can hold one.
    QStringList captions = words.simplified().split(u' ');
    const QString gallery = captions.takeFirst();
    QString rows;
    // Two to a row: three captions give a row of two and a row of one, as mid() stops at the end
    // of the list.
    for (int i = 0; i < captions.size(); i += 2) {
        QString cells;
        for (const QString& caption : captions.mid(i, 2))
            cells += u"<td align=\"center\"><img src=\"%1-%2.png\"><br>%2</td>"_s.arg(gallery, caption);
        rows += u"<tr>%1</tr>\n"_s.arg(cells);
    }
    return u"<table cellspacing=\"0\">\n%1</table>\n"_s.arg(rows);
}

// Blocks that begin with a tag stand as they are, lines that begin with "- " are a list, a block that begins
// with "@ " is a gallery, the rest are paragraphs.
QString Blocks(const QString& text) {
    QString html;
    // More than one blank line in a row leaves empty parts, which are passed over.
    for (const QString& part : text.split(u"\n\n"_s)) {
        const QString block = part.trimmed();
        if (block.isEmpty()) continue;
        // This test must come before the one for any tag, which a picture would also meet.
        if (block.startsWith(u"<img"_s)) {
            html += u"<p class=\"picture\">%1</p>\n"_s.arg(block);
        } else if (block.startsWith(u'<')) {
            html += block + u'\n';
        } else if (block.startsWith(u"@ "_s)) {
            html += Gallery(block.mid(2));
        } else if (block.startsWith(u"- "_s)) {
            html += u"<ul>\n"_s;
            // "- a\n- b" loses its first mark and is then split at the others into "a" and "b". A
            // line without a mark stays in the item above it.
            for (const QString& item : block.mid(2).split(u"\n- "_s)) html += u"<li>%1</li>\n"_s.arg(item);
            html += u"</ul>\n"_s;
        } else {
            html += u"<p>%1</p>\n"_s.arg(block);
        }
    }
    return html;
}

// "文件 › 模式  Ctrl+N"
QString Whereabouts(const QString& place, const QString& keys) {
    QStringList parts;
    if (!place.isEmpty()) parts << place;
    if (!keys.isEmpty()) parts << u"<span class=\"key\">%1</span>"_s.arg(keys);
    return parts.isEmpty() ? QString() : u"<p class=\"place\">%1</p>\n"_s.arg(parts.join(u"&nbsp;&nbsp; "_s));
}

// Which tools share a page, and the keys of its commands.
QString Members(const QList<HelpSubject>& subjects) {
    QString rows;
    for (const HelpSubject& subject : subjects) {
        const bool isTool = subject.icon.startsWith(u"tool:"_s);
        // A tool is listed even without keys, since its picture and name tell something; a command
        // without keys would add an empty cell.
        if (!isTool && subject.keys.isEmpty()) continue;
        if (isTool)
            rows += u"<tr><td class=\"icon\" width=\"28\"><img src=\"%1\"></td><td>%2</td></tr>\n"_s.arg(
                subject.icon, subject.name);
        else
            rows += u"<tr><td width=\"50%\">%1</td><td class=\"key\">%2</td></tr>\n"_s.arg(subject.name,
                                                                                           subject.keys);
    }
    return rows.isEmpty() ? rows : u"<table class=\"members\" width=\"100%\">\n%1</table>\n"_s.arg(rows);
}

QString Heading(const QString& icon, const QString& title) {
    const QString picture =
        icon.isEmpty() ? QString() : u"<td class=\"icon\"><img src=\"%1\"></td>"_s.arg(icon);
    return u"<table cellspacing=\"0\"><tr>%1<td><h2>%2</h2></td></tr></table>\n"_s.arg(picture, title);
}

}  // namespace

QMap<QString, HelpText> ReadTexts(const QStringList& files) {
    QMap<QString, HelpText> texts;
    for (const QString& name : files) {
        QFile file(name);
        if (!file.open(QFile::ReadOnly)) continue;
        // Starts anew with each file, so lines before the first "= " line of a file belong to no
        // page and are dropped.
        HelpText* text = nullptr;
        for (const QString& line : QString::fromUtf8(file.readAll()).split(u'\n')) {
            if (line.startsWith(u"= "_s)) {
                const QStringList head = line.mid(2).split(u" | "_s);
                // Makes the entry if it is new. When a name comes again, its body grows on, while
                // the later line sets the title anew. Entries of a QMap stay in place when others
                // are added, so the pointer holds until the next heading.
                text = &texts[head[0].trimmed()];
                // The title may be left out: value(1) then gives an empty string, where head[1]
                // would fail.
                text->title = head.value(1).trimmed();
                if (head.size() > 2) text->icon = u"icon:"_s + head[2].trimmed();
            } else if (text) {
                text->body += line + u'\n';
            }
        }
    }
    return texts;
}

QString PageHtml(const QString& page, const QList<HelpSubject>& subjects, const HelpText& text) {
    const bool single = subjects.size() == 1;
    // Without a single subject the title is what follows the last "-" of the page name: "a-b"
    // gives "b", and a name without "-" stands whole. A title in the text goes before both.
    QString title = single ? subjects[0].name : page.section(u'-', -1);
    if (!text.title.isEmpty()) title = text.title;
    QString icon = text.icon;
    if (icon.isEmpty() && single) icon = subjects[0].icon;

    // What all have in common stands once, below the title.
    QString place = subjects.isEmpty() ? QString() : subjects[0].place;
    QString keys = subjects.isEmpty() ? QString() : subjects[0].keys;
    // Begins with the values of the first subject and clears each at the first difference. Once
    // empty it stays empty, as no later step fills it.
    for (const HelpSubject& subject : subjects) {
        if (subject.place != place) place.clear();
        if (subject.keys != keys) keys.clear();
    }
    QString html = Heading(icon, title) + Whereabouts(place, keys) + Blocks(text.body);
    // The prompt from the tables stands in when one subject has no text of its own.
    if (single && text.body.trimmed().isEmpty()) html += u"<p>%1。</p>\n"_s.arg(subjects[0].prompt);
    if (subjects.size() > 1) html += Members(subjects);
    return html;
}

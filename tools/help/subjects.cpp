/*
 * Gathers from the tables of menus, commands and tools what each page is about, and writes the
 * lists of contents and keys as HTML. ForEachCommand walks the tree of menus in depth and hands
 * each command to a visitor; the subjects, the contents and the table of keys all rest on this
 * walk, so they keep the order of the menus. Tools come from tables of their own and follow the
 * commands. Nothing is stored between calls.
 */
#include <QKeySequence>
#include <QRegularExpression>

#include "pages.h"
#include "ui/shell/command_table.h"
#include "ui/tools/tool_table.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// A menu text without its access key and dots.
QString Plain(QString text) {
    // The key in brackets must go before the bare "&": "打开(&O)..." becomes "打开", while the other
    // order would leave "(O)" behind.
    return text.remove(QRegularExpression(u"\\(&.\\)"_s)).remove(u"..."_s).remove(u'&').trimmed();
}

// As the menus write them.
QString Keys(const QString& keys) {
    // Names of keys are translated here, so a translator has to be installed before the tables are
    // read.
    return QKeySequence(keys).toString(QKeySequence::NativeText);
}

// By Alt+F4 desktops close the program, and no tool hears of it.
QString KeysOf(const ToolGroup& group) {
    return group.keys == u"Alt+F4"_s ? QString() : group.keys;
}

// Gives nullptr for an id without a row, and ForEachCommand then passes over that place.
const Command* RowOf(int id) {
    for (const Command& row : AllCommands())
        if (row.id == id) return &row;
    return nullptr;
}

// Calls `visit` with each command below `places` and the titles of its menus.
template <class Visit>
void ForEachCommand(const std::vector<MenuPlace>& places, const QString& way, const Visit& visit) {
    for (const MenuPlace& place : places) {
        // A negative id marks a submenu, whose title joins the way: "模式" below "文件" gives "文件 ›
        // 模式". At the top, where the way is empty, no sign stands in front.
        if (place.id < 0)
            ForEachCommand(place.places,
                           way.isEmpty() ? Plain(place.title) : way + u" › "_s + Plain(place.title), visit);
        else if (const Command* row = RowOf(place.id))
            visit(*row, way);
    }
}

// Turns the keys into their written form itself, so callers pass them as the tables have them.
QString Row(const QString& page, const QString& name, const QString& keys) {
    return u"<tr><td width=\"50%\"><a href=\"%1.html\">%2</a></td><td class=\"key\">%3</td></tr>\n"_s.arg(
        page, name, Keys(keys));
}

}  // namespace

// The order matters: menus first, as they know the place of a command, then commands whose page is
// still unnamed, then tools. A command that stands in two menus gives its page two subjects.
QMap<QString, QList<HelpSubject>> SubjectsOfPages() {
    QMap<QString, QList<HelpSubject>> pages;
    ForEachCommand(MenuBarPlaces(), {}, [&](const Command& row, const QString& way) {
        pages[row.helpPage] << HelpSubject{Plain(row.text), u"command:%1"_s.arg(row.id), way, Keys(row.keys),
                                           row.prompt};
    });
    // Commands that no menu shows still have their page.
    for (const Command& row : AllCommands())
        if (!pages.contains(row.helpPage))
            pages[row.helpPage] << HelpSubject{
                Plain(row.text), u"command:%1"_s.arg(row.id), {}, Keys(row.keys), row.prompt};
    for (const ToolRow& tool : AllTools()) {
        QString keys;
        // The keys belong to the group, so tools of one group get the same ones; a tool in no
        // group has none.
        for (const ToolGroup& group : ToolGroups())
            if (std::find(group.tools.begin(), group.tools.end(), tool.id) != group.tools.end())
                keys = KeysOf(group);
        pages[tool.helpPage] << HelpSubject{tool.text, u"tool:%1"_s.arg(tool.id), u"工具箱"_s, keys,
                                            tool.hint};
    }
    // Rows without a page have gathered under the empty name, which would become a file called
    // ".html".
    pages.remove({});
    return pages;
}

QString Contents() {
    // A line ends after a name and its point, never within.
    const auto link = [](const QString& page, QString name) {
        // Puts a word joiner between each two characters. Going from the end keeps the positions
        // still to come unmoved: in "ABC" it goes in at 2, then at 1.
        for (qsizetype i = name.size() - 1; i > 0; --i) name.insert(i, QChar(0x2060));
        return u"<a href=\"%1.html\">%2</a>"_s.arg(page, name);
    };
    // The joiner and the fixed space tie the point to the name before it; only the plain space
    // after it lets a line end.
    const QString point = u"\u2060\u00a0· "_s;
    QString html;
    for (const MenuPlace& menu : MenuBarPlaces()) {
        QStringList links;
        ForEachCommand(menu.places, {}, [&](const Command& row, const QString&) {
            if (!row.helpPage.isEmpty()) links << link(row.helpPage, Plain(row.text));
        });
        html += u"<h3>%1</h3>\n<p>%2</p>\n"_s.arg(Plain(menu.title), links.join(point));
    }
    QStringList tools;
    for (const ToolRow& tool : AllTools()) tools << link(tool.helpPage, tool.text);
    return html + u"<h3>工具箱</h3>\n<p>%1</p>\n"_s.arg(tools.join(point));
}

QString KeyTable() {
    QString html;
    for (const MenuPlace& menu : MenuBarPlaces()) {
        QString rows;
        ForEachCommand(menu.places, {}, [&](const Command& row, const QString&) {
            if (!row.keys.isEmpty()) rows += Row(row.helpPage, Plain(row.text), row.keys);
        });
        // A menu whose commands have no keys gets no heading either.
        if (!rows.isEmpty())
            html += u"<h3>%1</h3>\n<table width=\"100%\">\n%2</table>\n"_s.arg(Plain(menu.title), rows);
    }
    QString rows;
    for (const ToolGroup& group : ToolGroups()) {
        if (KeysOf(group).isEmpty()) continue;
        const ToolRow& first = ToolRowOf(group.Face());
        // One row stands for the whole group, under the name of its face; "等" tells that more
        // tools share the keys.
        rows += Row(first.helpPage, group.tools.size() > 1 ? first.text + u"等"_s : first.text, group.keys);
    }
    return html + u"<h3>工具箱</h3>\n<table width=\"100%\">\n%1</table>\n"_s.arg(rows);
}
